/*
 * Opens the test page at a phone's size, answers its requests for files from the program's own
 * storage, and starts the program with the given options.
 */
import type { Page } from "playwright-core";
import type { PageOptions } from "../support/openBrowser.ts";
import { openTestPage } from "../support/openTestPage.ts";
import type { Program, StartOptions } from "./programPage.tsx";

declare const program: Program;

/** The whole program on a phone, over a simulated account. */
export async function openProgram(options: StartOptions = {}, more?: PageOptions): Promise<Page> {
  const phone = { viewport: { width: 360, height: 800 }, locale: "en" };
  const page = await openTestPage("test/chats/program.html", { ...phone, ...more });
  // As its host would.
  await page.route("**/file/**", async (route) => {
    // "/test/chats/file/tmp/a.json" becomes "/tmp/a.json".
    const path = decodeURIComponent(new URL(route.request().url()).pathname.replace(/^.*?\/file(?=\/)/, ""));
    // A file that can't be read becomes a 404.
    const bytes = await page.evaluate((path) => program.fileOf(path), path).catch(() => undefined);
    await route.fulfill(bytes ? { body: Buffer.from(bytes) } : { status: 404 });
  });
  // Comes after the route, so files wanted during the start are answered too.
  await page.evaluate((given) => program.start(given), options);
  return page;
}
