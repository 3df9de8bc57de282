import "./pressPause.css";
import { noticingMs } from "./useNoticed.ts";

/** What comes this soon after a deed of the user's is the answer to it. */
const answerMs = 500;
const deeds = ["click", "contextmenu", "pointerup", "drop", "paste", "change"];
/** Other keys write, or lead from one thing to the next. */
const pressing = /^(Enter|Escape|ContextMenu|F\d+)$/;

/**
 * A dialog or a call that comes or goes by itself puts something else under the hand of somebody who is about to press. So
 * the whole window takes no press until they can have seen it (`keepForeignPresses`); it scrolls all the same. What they
 * asked for answers at once.
 */
class PressPause {
  /** Since when nothing takes a press, as events tell their time. */
  since = Number.NEGATIVE_INFINITY;
  private isPressed = false;
  private deed: ReturnType<typeof setTimeout> | undefined;
  private pause: ReturnType<typeof setTimeout> | undefined;

  get isOn(): boolean {
    return this.since !== Number.NEGATIVE_INFINITY;
  }

  /** What comes now is what the user asked for. */
  get isAnswering(): boolean {
    return this.isPressed || this.deed !== undefined;
  }

  /** What the window has kept from everybody doesn't come here, and has no answer. */
  listen({ document, window }: typeof globalThis): void {
    window.addEventListener("popstate", () => this.serve());
    for (const type of deeds) document.addEventListener(type, () => this.serve(), true);
    const press = ({ type }: Event) => {
      this.isPressed = type === "pointerdown";
    };
    for (const type of ["pointerdown", "pointerup", "pointercancel"])
      document.addEventListener(type, press, true);
    const onKey = (event: KeyboardEvent) =>
      (event.ctrlKey || event.metaKey || event.altKey || pressing.test(event.key)) && this.serve();
    document.addEventListener("keydown", onKey, true);
  }

  /** A layer came or went; `isAwaited` is false when nobody can have asked for it. */
  begin(isAwaited = true): void {
    if (isAwaited && this.isAnswering) return;
    this.since = performance.now();
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.end(), noticingMs);
    document.documentElement.toggleAttribute("data-press-pause", true);
  }

  private end(): void {
    this.since = Number.NEGATIVE_INFINITY;
    document.documentElement.removeAttribute("data-press-pause");
  }

  private serve(): void {
    clearTimeout(this.deed);
    // Not by the clock: on a busy machine the answer is late, too.
    this.deed = setTimeout(() => {
      this.deed = undefined;
    }, answerMs);
  }
}

export const pressPause = new PressPause();

if (globalThis.window) pressPause.listen(globalThis);
