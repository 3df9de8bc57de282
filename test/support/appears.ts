import type { Page } from "playwright-core";

/** Resolves once a text is on the page, however briefly: locators look only now and then. */
export async function appears(page: Page, text: string): Promise<void> {
  await page.waitForFunction((words) => document.body?.textContent?.includes(words), text);
}
