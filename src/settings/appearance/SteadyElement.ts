import { scaleOf } from "../../base/logicalPixels.ts";

/**
 * Keeps an element at its height in the window while everything around it changes size, so that a slider stays
 * under the finger that moves it.
 */
export class SteadyElement {
  private held: number | null = null;
  private frame = 0;

  constructor(private readonly element: HTMLElement) {}

  /** From now on; without it each change holds the height anew. */
  grip = (): void => {
    this.held = this.top;
  };

  release = (): void => {
    this.held = null;
  };

  /** The look changes with the next picture, and this after it. */
  keepDuring(change: () => void): void {
    const top = this.held ?? this.top;
    change();
    cancelAnimationFrame(this.frame);
    this.frame = requestAnimationFrame(() => {
      const scroller = this.scroller;
      if (scroller) scroller.scrollTop += (this.top - top) / scaleOf(scroller);
    });
  }

  private get top(): number {
    const { top, height } = this.element.getBoundingClientRect();
    return top + height / 2;
  }

  private get scroller(): HTMLElement | null {
    let element = this.element.parentElement;
    while (element && getComputedStyle(element).overflowY !== "auto") element = element.parentElement;
    return element;
  }
}
