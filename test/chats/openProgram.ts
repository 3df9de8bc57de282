import type { BrowserContextOptions, Page } from "playwright-core";
import { openBrowser } from "../support/openBrowser.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Program, StartOptions } from "./programPage.tsx";

declare const program: Program;

/** The whole program on a phone, over a simulated account. Its context is the test's to close. */
export async function openProgram(options: StartOptions = {}, more?: BrowserContextOptions): Promise<Page> {
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 360, height: 800 }, locale: "en", ...more });
  await page.goto(pageAddress("test/chats/program.html"));
  await page.waitForFunction(() => "program" in window);
  await page.evaluate((given) => program.start(given), options);
  return page;
}
