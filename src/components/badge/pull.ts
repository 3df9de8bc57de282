import type { Point } from "../../base/logicalPixels.ts";

/** Pulled at least this far, the badge comes off. */
export const dismissDistance = 46;
const badgeHeight = 18;

interface Tail {
  readonly path: string;
  readonly width: number;
}

/** The stretched tail between where a pulled badge belongs and where it is; none when too short, or torn. */
export function tailOf(anchor: Point, offset: Point): Tail | null {
  const distance = Math.hypot(offset.x, offset.y);
  if (distance < 3 || distance >= dismissDistance) return null;
  const width = Math.max(6, (0.72 - 0.36 * (distance / dismissDistance)) * badgeHeight);
  const bow = Math.min(7, 0.16 * distance);
  const control = {
    x: anchor.x + offset.x / 2 - (offset.y / distance) * bow,
    y: anchor.y + offset.y / 2 + (offset.x / distance) * bow,
  };
  const path = `M${anchor.x} ${anchor.y}Q${control.x} ${control.y} ${anchor.x + offset.x} ${anchor.y + offset.y}`;
  return { path, width };
}
