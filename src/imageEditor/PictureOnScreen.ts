import type { Point, Rect, Size } from "../base/logicalPixels.ts";

/** Where the turned picture lies in the window at this moment. */
export class PictureOnScreen {
  private readonly box: DOMRect;
  /** So many pixels of the picture are one of the window. */
  readonly scale: number;

  constructor(
    frame: Element,
    private readonly size: Size,
  ) {
    this.box = frame.getBoundingClientRect();
    // The longer side, which is the more exact one in a picture like a thread.
    this.scale = Math.max(size.width, size.height) / Math.max(this.box.width, this.box.height) || 1;
  }

  pointOf({ clientX, clientY }: MouseEvent): Point {
    return { x: (clientX - this.box.left) * this.scale, y: (clientY - this.box.top) * this.scale };
  }

  holds({ x, y }: Point): boolean {
    return x >= 0 && y >= 0 && x < this.size.width && y < this.size.height;
  }

  /** A point or area of the picture in pixels of the window, from the picture's corner on. */
  onScreen({ x, y, width, height }: Rect): Rect {
    const { scale } = this;
    return { x: x / scale, y: y / scale, width: width / scale, height: height / scale };
  }
}
