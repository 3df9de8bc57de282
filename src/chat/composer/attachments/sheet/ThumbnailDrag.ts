import type { Disposable } from "../../../../base/Disposable.ts";

const slackPx = 6;
/** A finger scrolls the row, unless it rests first. */
const restMs = 350;

/** Lets the items of a row be dragged to other places. */
export class ThumbnailDrag implements Disposable {
  private readonly end = new AbortController();
  private from = -1;
  private startX = 0;
  private isDragging = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly row: HTMLElement,
    private readonly onMove: (from: number, to: number) => void,
  ) {
    const { signal } = this.end;
    row.addEventListener("pointerdown", (event) => this.press(event), { signal });
    row.addEventListener("pointermove", (event) => this.follow(event), { signal });
    for (const type of ["pointerup", "pointercancel"])
      row.addEventListener(type, () => this.drop(), { signal });
    // The only way to keep the browser from scrolling once a finger is down.
    const hold = (event: TouchEvent) => this.isDragging && event.preventDefault();
    row.addEventListener("touchmove", hold, { signal, passive: false });
  }

  dispose(): void {
    this.drop();
    this.end.abort();
  }

  private press({ button, clientX, pointerType, pointerId }: PointerEvent): void {
    if (button !== 0) return;
    this.from = this.placeAt(clientX);
    this.startX = clientX;
    if (pointerType !== "mouse") this.timer = setTimeout(() => this.lift(pointerId), restMs);
  }

  private follow({ clientX, pointerType, pointerId }: PointerEvent): void {
    if (this.from < 0) return;
    if (!this.isDragging) {
      if (Math.abs(clientX - this.startX) < slackPx) return;
      if (pointerType !== "mouse") {
        this.drop();
        return;
      }
      this.lift(pointerId);
    }
    const to = this.placeAt(clientX);
    if (to < 0 || to === this.from) return;
    this.onMove(this.from, to);
    this.from = to;
  }

  /** The row follows the pointer, since its items are taken out and put in again on the way. */
  private lift(pointerId: number): void {
    this.isDragging = true;
    this.row.setPointerCapture(pointerId);
    this.row.toggleAttribute("data-dragging", true);
  }

  private drop(): void {
    clearTimeout(this.timer);
    this.from = -1;
    this.isDragging = false;
    this.row.removeAttribute("data-dragging");
  }

  private placeAt(x: number): number {
    return [...this.row.children].findIndex((item) => {
      const { left, right } = item.getBoundingClientRect();
      return x >= left && x <= right;
    });
  }
}
