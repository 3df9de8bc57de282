import type { BrowserContextOptions, Page } from "playwright-core";
import { openTestPage } from "../support/openTestPage.ts";
import type { Program, StartOptions } from "./programPage.tsx";

declare const program: Program;

/** The whole program on a phone, over a simulated account. */
export async function openProgram(options: StartOptions = {}, more?: BrowserContextOptions): Promise<Page> {
  const phone = { viewport: { width: 360, height: 800 }, locale: "en" };
  const page = await openTestPage("test/chats/program.html", { ...phone, ...more });
  await page.evaluate((given) => program.start(given), options);
  return page;
}
