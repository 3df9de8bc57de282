import type { Size } from "../../base/logicalPixels.ts";

/** Large screens held in landscape show a tab and what is open in it side by side. */
export function usesTabletSplit({ width, height }: Size): boolean {
  return width > height && height >= 600;
}
