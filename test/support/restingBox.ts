import type { Locator } from "playwright-core";

/** Where an element is once it has stopped moving, and takes presses. */
export function restingBox(
  element: Locator,
): Promise<{ x: number; y: number; width: number; height: number }> {
  return element.evaluate(async (target) => {
    const box = () => target.getBoundingClientRect();
    let last = box();
    for (let still = 0; still < 6; ) {
      await new Promise(requestAnimationFrame);
      const now = box();
      const isPaused = document.documentElement.hasAttribute("data-press-pause");
      still = !isPaused && now.x === last.x && now.y === last.y && now.height === last.height ? still + 1 : 0;
      last = now;
    }
    return { x: last.x, y: last.y, width: last.width, height: last.height };
  });
}
