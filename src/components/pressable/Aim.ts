import type { Disposable } from "../../base/Disposable.ts";
import { pressTarget } from "./pressTarget.ts";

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
  /** What lies under the hand, and where that was in the window. */
  private thing: Element | null = null;
  private top = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly listening = new AbortController();

  constructor(
    private readonly element: HTMLElement,
    private readonly onChange: () => void,
    /**
     * A finger comes without notice. This shows again what stood there as it set out, and tells whether it could: else the
     * finger touches nothing.
     */
    private readonly putBack: (press: PointerEvent) => boolean = () => true,
  ) {
    const options = { capture: true, passive: true, signal: this.listening.signal };
    element.addEventListener("pointermove", this.onMove, options);
    element.addEventListener("pointerdown", this.onPress, options);
    element.addEventListener("pointerleave", this.onLeave, { signal: options.signal });
    for (const type of ["pointerup", "pointercancel"]) window.addEventListener(type, this.onRelease, options);
    // Then it has hit, does something else, or has left.
    for (const type of ["click", "wheel", "keydown", "blur"])
      window.addEventListener(type, this.onEnd, options);
  }

  /** By how many of the window's pixels that has moved down since the hand was there. */
  get drift(): number {
    const { thing, top, isOn } = this;
    return isOn && thing?.isConnected ? thing.getBoundingClientRect().top - top : 0;
  }

  /** Somebody moved the element's content by hand. */
  drop(): void {
    clearTimeout(this.timer);
    this.isOn = false;
    this.isPressed = false;
  }

  dispose(): void {
    this.listening.abort();
    clearTimeout(this.timer);
  }

  private begin(target: EventTarget | null): void {
    clearTimeout(this.timer);
    this.thing = pressTarget(target) ?? (target as Element);
    this.top = this.thing.getBoundingClientRect().top;
    if (this.isOn) return;
    this.isOn = true;
    this.onChange();
  }

  private end(): void {
    const wasOn = this.isOn;
    this.drop();
    if (wasOn) this.onChange();
  }

  private readonly onMove = ({ target, pointerType, movementX, movementY }: PointerEvent): void => {
    // The browser also tells of what moves under a mouse that rests.
    if (pointerType !== "mouse" || (movementX === 0 && movementY === 0)) return;
    this.begin(target);
    if (!this.isPressed) this.timer = setTimeout(() => this.end(), restMs);
  };

  private readonly onPress = (event: PointerEvent): void => {
    const { target, pointerType, pointerId, clientX, clientY } = event;
    this.isPressed = true;
    this.begin(target);
    if (pointerType === "mouse" || !event.isTrusted) return;
    const aimed = this.putBack(event) ? document.elementFromPoint(clientX, clientY) : this.element;
    if (!aimed || aimed === target) return;
    event.stopImmediatePropagation();
    aimed.setPointerCapture(pointerId);
    aimed.dispatchEvent(new PointerEvent(event.type, event));
  };

  private readonly onLeave = ({ pointerType }: PointerEvent): void => {
    // A finger leaves before its click.
    if (!this.isPressed && pointerType === "mouse") this.end();
  };

  private readonly onRelease = (): void => {
    if (!this.isPressed) return;
    this.isPressed = false;
    this.timer = setTimeout(() => this.end(), clickWaitMs);
  };

  /** After everybody who is told of the same event. */
  private readonly onEnd = ({ type, target }: Event): void => {
    // A press takes the keyboard from the field that had it: its hand is still there.
    const isElsewhere = type === "blur" && target !== window;
    if (!this.isOn || isElsewhere) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.end());
  };
}
