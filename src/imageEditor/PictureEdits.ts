import type { Rect } from "../base/logicalPixels.ts";
import type { Label } from "./drawing/Label.ts";
import type { Stroke } from "./drawing/Stroke.ts";

/** What was done to a picture and isn't in a file yet. */
export interface PictureEdits {
  /** In pixels of the turned picture. */
  readonly crop: Rect;
  /** Clockwise, by a quarter each. */
  readonly turns: number;
  readonly strokes: readonly Stroke[];
  readonly labels: readonly Label[];
}
