import type { CDPSession, Page } from "playwright-core";

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Between two events, as the page is told. */
const stepMs = 30;

/**
 * A finger, or the mouse with its button, that was put down somewhere. The page is told when each thing happened, so
 * that its speed is the same on a busy machine.
 */
export class Pointer {
  private time = Date.now() - 1000;
  private isDown = false;

  private constructor(
    private readonly page: Page,
    private readonly session: CDPSession,
    private readonly kind: "finger" | "mouse",
    private at: Point,
  ) {}

  /** With `pull`, the first movement comes in one go with the press, which else could become a long one. */
  static async press(
    page: Page,
    kind: Pointer["kind"],
    at: Point,
    pull: Partial<Point> = {},
  ): Promise<Pointer> {
    const pointer = new Pointer(page, await page.context().newCDPSession(page), kind, at);
    if (kind === "mouse") await pointer.send("move");
    pointer.isDown = true;
    const pressed = pointer.send("press");
    if (pull.x || pull.y) await pointer.move(pull);
    await pressed;
    return pointer;
  }

  async move({ x = 0, y = 0 }: Partial<Point>): Promise<void> {
    this.at = { x: this.at.x + x, y: this.at.y + y };
    await this.send("move");
    // Movements within one frame would reach the page as a single one.
    await this.page.evaluate(() => new Promise(requestAnimationFrame));
  }

  /** Lets go, after a rest that the page is only told of. */
  async release(restMs = 0): Promise<void> {
    this.time += restMs;
    this.isDown = false;
    await this.send("release");
    await this.session.detach();
  }

  private async send(what: "press" | "move" | "release"): Promise<void> {
    this.time += stepMs;
    const timestamp = this.time / 1000;
    if (this.kind === "finger") {
      const type = ({ press: "touchStart", move: "touchMove", release: "touchEnd" } as const)[what];
      const touchPoints = this.isDown ? [this.at] : [];
      await this.session.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
    } else {
      const type = ({ press: "mousePressed", move: "mouseMoved", release: "mouseReleased" } as const)[what];
      const button = what === "move" && !this.isDown ? "none" : "left";
      const state = { button, buttons: this.isDown ? 1 : 0, clickCount: 1 } as const;
      await this.session.send("Input.dispatchMouseEvent", { type, ...this.at, ...state, timestamp });
    }
  }
}
