import { noticingMs } from "./useNoticed.ts";

/** What comes this soon after a deed of the user's is the answer to it. */
const answerMs = 500;
const deeds = ["click", "contextmenu", "pointerup", "drop", "paste", "change", "popstate"];
/** Other keys write, or lead from one thing to the next. */
const pressing = /^(Enter|Escape|ContextMenu|F\d+)$/;

/**
 * A layer that comes or goes by itself puts something else under the hand of somebody who is about to press. So the whole
 * window takes no press until they can have seen it. What they asked for answers at once.
 */
class PressPause {
  /** Since when nothing takes a press, as events tell their time. */
  since = Number.NEGATIVE_INFINITY;
  private isPressed = false;
  private deed: ReturnType<typeof setTimeout> | undefined;
  private pause: ReturnType<typeof setTimeout> | undefined;
  /** The keyboard stays where it is when somebody presses there. */
  private shield: HTMLElement | undefined;

  listen(window: Window): void {
    const serve = ({ isTrusted }: Event) => isTrusted && this.serve();
    for (const type of deeds) window.addEventListener(type, serve, true);
    const press = ({ type }: Event) => {
      this.isPressed = type === "pointerdown";
    };
    for (const type of ["pointerdown", "pointerup", "pointercancel"])
      window.addEventListener(type, press, true);
    const onKey = (event: KeyboardEvent) =>
      (event.ctrlKey || event.metaKey || event.altKey || pressing.test(event.key)) && this.serve();
    window.addEventListener("keydown", onKey, true);
  }

  /** A layer came or went; `isAwaited` is false when nobody can have asked for it. */
  begin(isAwaited = true): void {
    if (isAwaited && (this.isPressed || this.deed !== undefined)) return;
    this.since = performance.now();
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.end(), noticingMs);
    if (this.shield) return;
    this.shield = document.createElement("div");
    this.shield.style.cssText = "position: fixed; inset: 0; z-index: 1";
    this.shield.addEventListener("mousedown", (event) => event.preventDefault());
    document.body.append(this.shield);
  }

  private end(): void {
    this.since = Number.NEGATIVE_INFINITY;
    this.shield?.remove();
    this.shield = undefined;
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

if (globalThis.window) pressPause.listen(window);
