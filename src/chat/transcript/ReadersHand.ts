/** Within this time, in milliseconds, the browser has begun to move the view as a key or the wheel told it. */
const softMs = 300;
const softKeys = ["PageUp", "PageDown", " "];

/** How the reader moves the view: with the wheel, a finger, keys or the scrollbar. */
export class ReadersHand {
  /** Finger, wheel or keys move the view. */
  isScrolling = false;
  /** Their last movement went up. */
  isUp = false;
  private isStepping = false;
  /** When they last did something that the browser answers with a soft movement. */
  private softSince = Number.NEGATIVE_INFINITY;
  /** They hold the scrollbar: so far above its lower end, and there the view was. */
  private grip: { readonly toEnd: number; readonly offset: number } | null = null;
  /** When they let go of it at its end. */
  private endedAt = Number.NEGATIVE_INFINITY;

  constructor(
    private readonly scroller: HTMLElement,
    private readonly onRest: () => void,
    /** They drew the bar to its end: they want to be there, also when more rows came below them on the way. */
    private readonly onEnd: () => void,
  ) {
    scroller.addEventListener("scrollend", this.rest);
    scroller.addEventListener("wheel", this.turnWheel, { passive: true });
    scroller.addEventListener("keydown", this.pressKey);
    scroller.addEventListener("pointerdown", this.press);
    scroller.addEventListener("pointerup", this.release);
  }

  /** Also by keys that lead from row to row. */
  get isMoving(): boolean {
    return this.isScrolling || this.isStepping;
  }

  /** The browser may still carry out the last movement of a scrollbar that nobody holds any more. */
  get isDrawnToEnd(): boolean {
    return this.softSince < this.endedAt && performance.now() - this.endedAt < softMs;
  }

  step(isUp: boolean, move: () => void): void {
    this.isUp = isUp;
    this.isStepping = true;
    move();
    this.isStepping = false;
  }

  scroll(isUp: boolean): void {
    this.isUp = isUp;
    this.isScrolling = true;
  }

  /**
   * The browser moves the view softly to where a key or the wheel leads, and would go on with that from elsewhere. False
   * when there was nothing to stop.
   */
  stop(): boolean {
    const { scroller } = this;
    if (!this.isScrolling && performance.now() - this.softSince >= softMs) return false;
    const { scrollTop } = scroller;
    // It forgets that way with a scroller that is none for a moment.
    scroller.style.overflow = "clip";
    void scroller.scrollHeight;
    scroller.style.overflow = "";
    scroller.scrollTop = scrollTop;
    this.isScrolling = false;
    return true;
  }

  private readonly rest = (): void => {
    if (!this.isScrolling) return;
    this.isScrolling = false;
    this.onRest();
  };

  private readonly turnWheel = (): void => {
    this.softSince = performance.now();
  };

  private readonly pressKey = ({ key }: KeyboardEvent): void => {
    if (softKeys.includes(key)) this.softSince = performance.now();
  };

  private readonly press = ({ target, clientY }: PointerEvent): void => {
    const { scroller } = this;
    const { top, height } = scroller.getBoundingClientRect();
    const offset = scroller.scrollTop;
    const end = top + (height * (offset + scroller.clientHeight)) / scroller.scrollHeight;
    // Rows fill the scroller: what is pressed beside them is its bar.
    this.grip = target === scroller ? { toEnd: end - clientY, offset } : null;
    this.endedAt = Number.NEGATIVE_INFINITY;
  };

  private readonly release = ({ clientY }: PointerEvent): void => {
    const { grip, scroller } = this;
    this.grip = null;
    const { scrollTop, scrollHeight, clientHeight } = scroller;
    if (!grip || scrollTop <= grip.offset) return;
    const isBeforeEnd = scrollHeight - clientHeight - scrollTop >= 1;
    if (isBeforeEnd && clientY + grip.toEnd < scroller.getBoundingClientRect().bottom - 1) return;
    this.endedAt = performance.now();
    this.onEnd();
  };
}
