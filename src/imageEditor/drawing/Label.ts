import type { Point } from "../../base/logicalPixels.ts";

/** A text on the picture. */
export interface Label {
  readonly text: string;
  /** Its upper left corner, in pixels of the picture as it was opened. */
  readonly position: Point;
  /** So many of those pixels are one of the screen that it was written on. */
  readonly scale: number;
  /** The quarter turns of the picture on which it was written upright. */
  readonly turns: number;
}
