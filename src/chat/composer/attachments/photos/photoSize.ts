import type { Size } from "../../../../base/logicalPixels.ts";

/** What is to be compressed has no longer side, and Telegram itself shows hardly more. */
export const compressedSide = 1280;
/** Telegram refuses narrower photos. */
const greatestRatio = 20;
/** A long screenshot whose shorter side becomes smaller than this can't be read any more. */
const leastSide = 240;

/** Telegram takes no photo whose sides have more pixels together. */
const mostTogether = 10_000;

/** The size in which a picture goes out. */
export function photoSize({ width, height }: Size, longestSide = Number.POSITIVE_INFINITY): Size {
  const scale = Math.min(1, longestSide / Math.max(width, height), mostTogether / (width + height));
  const side = (length: number) => Math.max(1, scale === 1 ? length : Math.round(length * scale));
  return { width: side(width), height: side(height) };
}

/** A photo of it would be refused, or too small for anybody to read. */
export function isTooLong({ width, height }: Size): boolean {
  const [shorter, longer] = [Math.min(width, height), Math.max(width, height)];
  const scale = compressedSide / longer;
  return longer > shorter * greatestRatio || (scale < 0.5 && shorter * scale < leastSide);
}
