import type { Page } from "playwright-core";

/** Turns the mouse wheel, up with pixels below 0, and waits until the page has heard of it: a busy one does so late. */
export async function turnWheel(page: Page, pixels: number): Promise<void> {
  const turn = await page.evaluateHandle(() => ({
    isHeard: new Promise<void>((resolve) =>
      addEventListener("wheel", () => resolve(), { once: true, capture: true }),
    ),
  }));
  await page.mouse.wheel(0, pixels);
  await turn.evaluate(({ isHeard }) => isHeard);
  await turn.dispose();
}
