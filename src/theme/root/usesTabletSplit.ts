import type { LogicalSize } from "./LogicalScreen.ts";

/** Large screens held in landscape show a tab and what is open in it side by side. */
export function usesTabletSplit({ width, height }: LogicalSize): boolean {
  return width > height && height >= 600;
}
