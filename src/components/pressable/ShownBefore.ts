import { pressPause } from "./pressPause.ts";
import { noticingMs } from "./useNoticed.ts";

/** Knows what somebody saw when they set out who presses now. */
export class ShownBefore<T> {
  private shown: readonly { readonly value: T; readonly time: number }[] = [];

  /** What is shown from now on; with `isAsked` the user made it so, and knows. */
  show(value: T, isAsked = pressPause.isAnswering): void {
    const last = { value, time: performance.now() };
    this.shown = isAsked ? [last] : [...this.recent, last];
  }

  get value(): T | undefined {
    return this.recent[0]?.value;
  }

  /** From the one that was shown then. */
  private get recent() {
    const then = performance.now() - noticingMs;
    const next = this.shown.findIndex(({ time }) => time > then);
    return next < 0 ? this.shown.slice(-1) : this.shown.slice(Math.max(0, next - 1));
  }
}
