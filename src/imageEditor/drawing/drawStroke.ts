import type { Stroke } from "./Stroke.ts";

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Draws a stroke, or only what came to it from its point number `from` on. */
export function drawStroke(context: Context, { color, width, points }: Stroke, from = 0): void {
  context.strokeStyle = color;
  context.lineWidth = width;
  context.lineCap = "round";
  context.lineJoin = "round";
  context.beginPath();
  if (points.length === 2) {
    // A tap leaves a dot that is seen: twice as wide as a line.
    context.arc(points[0]!, points[1]!, width / 2, 0, 2 * Math.PI);
  } else {
    const start = Math.max(0, from - 1) * 2;
    context.moveTo(points[start]!, points[start + 1]!);
    for (let at = start + 2; at < points.length; at += 2) context.lineTo(points[at]!, points[at + 1]!);
  }
  context.stroke();
}
