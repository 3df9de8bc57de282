import type { Page } from "playwright-core";

/** People see what a key did before they press it again; the program takes a faster one for an accident. */
export async function afterReading(page: Page): Promise<void> {
  await page.waitForTimeout(700);
}
