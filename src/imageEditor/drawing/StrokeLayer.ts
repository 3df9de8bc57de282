import { CanvasLayer } from "./CanvasLayer.ts";
import { drawStroke } from "./drawStroke.ts";
import type { Stroke } from "./Stroke.ts";

/** Copies lie so close together just before the last stroke … */
const shortWay = 5;
/** … and so far apart before that. */
const longWay = 25;
/** Each is as large as the screen. */
const mostCopies = 8;

/**
 * The strokes on screen. A growing stroke only adds its new piece to what is there. Taking one back begins from the
 * last copy, since drawing hundreds of strokes anew would be felt.
 */
export class StrokeLayer extends CanvasLayer {
  private readonly copies = new Map<number, HTMLCanvasElement>();

  /** Adds what came to a stroke from its point number `from` on. */
  extend(stroke: Stroke, from: number): void {
    drawStroke(this.context, stroke, from);
  }

  /** To be told after each finished stroke. */
  keep(count: number): void {
    if (count % shortWay !== 0) return;
    const copy = document.createElement("canvas");
    copy.width = this.canvas.width;
    copy.height = this.canvas.height;
    copy.getContext("2d")!.drawImage(this.canvas, 0, 0);
    this.copies.set(count, copy);
    for (const at of [...this.copies.keys()])
      if (at % longWay !== 0 && at <= count - longWay) this.copies.delete(at);
    const oldest = this.copies.keys().next().value!;
    if (this.copies.size > mostCopies) this.copies.delete(oldest);
  }

  /** All of them, when nothing is left of them here. */
  drawAnew(strokes: readonly Stroke[]): void {
    this.copies.clear();
    this.context.reset();
    this.context.scale(this.scale, this.scale);
    this.goBackTo(strokes);
  }

  /** Shows exactly these, the first of those that were there. */
  goBackTo(strokes: readonly Stroke[]): void {
    for (const count of [...this.copies.keys()]) if (count > strokes.length) this.copies.delete(count);
    const start = Math.max(0, ...this.copies.keys());
    const { width, height } = this.canvas;
    this.context.clearRect(0, 0, width / this.scale, height / this.scale);
    const copy = this.copies.get(start);
    if (copy) this.context.drawImage(copy, 0, 0, width / this.scale, height / this.scale);
    for (let at = start; at < strokes.length; at++) {
      drawStroke(this.context, strokes[at]!);
      this.keep(at + 1);
    }
  }
}
