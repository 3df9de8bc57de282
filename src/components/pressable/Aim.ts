import type { Disposable } from "../../base/Disposable.ts";

/** From the last movement of a hand to its click. */
const restMs = 600;
/** A finger's tap becomes a click only a little after the finger has left. */
const clickWaitMs = 100;

/**
 * Knows whether a hand is on its way to something in an element, or presses it. What is there keeps its place until the
 * hand has rested or gone: else it would hit something else.
 */
export class Aim implements Disposable {
  isOn = false;
  private isPressed = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly listening = new AbortController();

  constructor(
    element: HTMLElement,
    private readonly onChange: () => void,
  ) {
    const options = { capture: true, passive: true, signal: this.listening.signal };
    element.addEventListener("pointermove", this.onMove, options);
    element.addEventListener("pointerdown", this.onPress, options);
    element.addEventListener("pointerleave", () => this.isPressed || this.end(), { signal: options.signal });
    for (const type of ["pointerup", "pointercancel"]) window.addEventListener(type, this.onRelease, options);
    // Then it has hit, does something else, or has left.
    for (const type of ["click", "wheel", "keydown", "blur"])
      window.addEventListener(type, this.onEnd, options);
  }

  dispose(): void {
    this.listening.abort();
    clearTimeout(this.timer);
  }

  private begin(): void {
    clearTimeout(this.timer);
    if (this.isOn) return;
    this.isOn = true;
    this.onChange();
  }

  private end(): void {
    clearTimeout(this.timer);
    this.isPressed = false;
    if (!this.isOn) return;
    this.isOn = false;
    this.onChange();
  }

  private readonly onMove = ({ pointerType, movementX, movementY }: PointerEvent): void => {
    // The browser also tells of what moves under a mouse that rests.
    if (pointerType !== "mouse" || (movementX === 0 && movementY === 0)) return;
    this.begin();
    if (!this.isPressed) this.timer = setTimeout(() => this.end(), restMs);
  };

  private readonly onPress = (): void => {
    this.isPressed = true;
    this.begin();
  };

  private readonly onRelease = (): void => {
    if (!this.isPressed) return;
    this.isPressed = false;
    this.timer = setTimeout(() => this.end(), clickWaitMs);
  };

  /** After everybody who is told of the same event. */
  private readonly onEnd = (): void => {
    if (!this.isOn) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.end());
  };
}
