import type { Page } from "playwright-core";
import { openBrowser, type PageOptions } from "./openBrowser.ts";

/** A page with cookies and storage of its own, tablet-sized unless said otherwise. It closes with the test file. */
export async function openPage(options?: PageOptions): Promise<Page> {
  const browser = await openBrowser();
  return browser.newPage(options);
}
