interface Size {
  readonly width: number;
  readonly height: number;
}

/** Telegram takes no photo whose sides have more pixels together. */
const mostTogether = 10_000;

/** The size in which a picture goes out. */
export function photoSize({ width, height }: Size, longestSide = Number.POSITIVE_INFINITY): Size {
  const scale = Math.min(1, longestSide / Math.max(width, height), mostTogether / (width + height));
  const side = (length: number) => Math.max(1, scale === 1 ? length : Math.round(length * scale));
  return { width: side(width), height: side(height) };
}
