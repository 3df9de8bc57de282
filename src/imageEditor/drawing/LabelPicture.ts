import type { Rect } from "../../base/logicalPixels.ts";
import type { Label } from "./Label.ts";

/** A text as pixels, for where the program's fonts aren't. */
export interface LabelPicture extends Omit<Label, "text"> {
  readonly bitmap: ImageBitmap;
  /** Beside the text's corner, in pixels of the screen that it was written on. */
  readonly bounds: Rect;
}
