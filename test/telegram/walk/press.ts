import type { Locator } from "playwright-core";

export const nothingThere = "nothing is there";

/** Presses a button if it is there, and stays long enough. */
export async function press(button: Locator): Promise<string> {
  const isThere = (await button.count()) > 0;
  const text = isThere && (await button.textContent({ timeout: 1000 }).catch(() => null));
  const isPressed =
    isThere &&
    (await button.click({ timeout: 1000 }).then(
      () => true,
      () => false,
    ));
  return isPressed ? text || "" : nothingThere;
}
