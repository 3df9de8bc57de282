import { delay } from "../../src/base/timing.ts";
import type { RealWindow } from "./RealWindow.ts";

interface Place {
  readonly x: number;
  readonly y: number;
}

/** Somebody at the program's window, who has only its mouse and its keyboard. */
export class Person {
  constructor(readonly window: RealWindow) {}

  /** Where a click on it goes, on the screen, once it stands still: the first that is in reach and whose name begins so. */
  async find(selector: string, name = ""): Promise<Place> {
    let last = "";
    for (const until = Date.now() + 10_000; Date.now() < until; await delay(30)) {
      const found = await this.look(selector, name);
      const place = JSON.stringify(found);
      if (found && place === last) return found;
      last = place;
    }
    throw new Error(`There is no ${selector} ${name} to click on`);
  }

  /** What is there now. */
  look(selector: string, name = ""): Promise<Place | null> {
    return this.window.ask(`(${findInPage})(${JSON.stringify([selector, name])})`);
  }

  async point(selector: string, name?: string): Promise<void> {
    const { x, y } = await this.find(selector, name);
    this.do("mousemove", x, y);
  }

  async click(selector: string, name?: string, button = 1): Promise<void> {
    await this.point(selector, name);
    this.do("click", button);
  }

  press(...keys: readonly string[]): void {
    this.do("key", "--delay", 10, ...keys);
  }

  type(text: string): void {
    this.do("type", "--delay", 10, text);
  }

  do(...args: readonly (string | number)[]): void {
    this.window.screen.xdotool(...args.map(String));
  }
}

function findInPage([selector, name]: readonly [string, string]): Place | null {
  const found = [...document.querySelectorAll(selector)].flatMap((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const x = (Math.max(left, 0) + Math.min(right, innerWidth)) / 2;
    const y = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
    const text = element.getAttribute("aria-label") ?? element.textContent ?? "";
    const isInReach = right > left && bottom > top && element.contains(document.elementFromPoint(x, y));
    return isInReach && text.trim().startsWith(name) ? [{ x, y }] : [];
  });
  const [place] = found;
  // Browsers have their own bars above the page.
  return place
    ? {
        x: Math.round(screenX + place.x + (outerWidth - innerWidth) / 2),
        y: Math.round(screenY + place.y + outerHeight - innerHeight),
      }
    : null;
}
