import { drawStroke } from "../drawing/drawStroke.ts";
import { turnMatrix } from "../turns.ts";
import type { Edits } from "./messages.ts";

/** The edited picture. Only its pixels leave: no location, no camera, and nothing of what lies below a stroke. */
export function drawEdits(picture: ImageBitmap, edits: Edits): OffscreenCanvas {
  const { crop, turns, strokes, labels, longestSide = Number.POSITIVE_INFINITY } = edits;
  // Between two pixels the whole picture would blur.
  const [left, top] = [Math.floor(crop.x), Math.floor(crop.y)];
  const [width, height] = [crop.width, crop.height].map((side) => Math.max(1, Math.round(side))) as [
    number,
    number,
  ];
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(width * scale)),
    Math.max(1, Math.round(height * scale)),
  );
  // It is read once and never shown, which a graphics card only slows down.
  const context = canvas.getContext("2d", { willReadFrequently: true, alpha: false })!;
  context.fillStyle = "#fff";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(scale, scale);
  context.translate(-left, -top);
  context.transform(...turnMatrix(picture, turns));
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0);
  for (const stroke of strokes) drawStroke(context, stroke);
  for (const label of labels) {
    context.save();
    context.translate(label.position.x, label.position.y);
    context.rotate((-label.turns * Math.PI) / 2);
    context.scale(label.scale, label.scale);
    const { x, y, width, height } = label.bounds;
    context.drawImage(label.bitmap, x, y, width, height);
    context.restore();
  }
  return canvas;
}
