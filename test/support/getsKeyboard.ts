import type { Locator } from "playwright-core";

/** Resolves once the element has the keyboard. */
export async function getsKeyboard(element: Locator): Promise<void> {
  await element.and(element.page().locator(":focus")).waitFor();
}
