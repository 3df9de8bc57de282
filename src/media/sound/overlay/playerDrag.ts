import type { Point, Size } from "../../../base/logicalPixels.ts";

/** Where the player lies: pulled aside by x, and above the lower edge by y. */
/** Above the highest position there is still room for the player itself. */
const roomAbove = 150;
const tabReach = 120;
/** What pages have at their lower right, above all the button that sends, stays free of the tab. */
export const tabRest = 170;

/** The bar goes both ways, the tab only to the left. */
export function pullPlayer(position: Point, by: Point, screen: Size, isTab: boolean): Point {
  const lowest = isTab ? tabRest : 0;
  const y = clamp(Math.max(lowest, position.y) - by.y, lowest, Math.max(lowest, screen.height - roomAbove));
  return {
    x: clamp(position.x + by.x, isTab ? -tabReach : -screen.width, isTab ? 0 : screen.width),
    // So the bar that it becomes again lies at the edge.
    y: y === lowest ? 0 : y,
  };
}

/** What letting go does; the speed is in pixels a second, to the right. */
export function releasePlayer(
  { x }: Point,
  speed: number,
  width: number,
  isTab: boolean,
): "close" | "collapse" | "expand" | "stay" {
  if (isTab) return x < -28 || speed < -260 ? "expand" : "stay";
  if (x <= -width / 2 || speed < -900) return "close";
  return x >= width / 2 || speed > 900 ? "collapse" : "stay";
}

/**
 * The speed to the right of a pointer that lets go now, in pixels a second: over its last moment, since single steps
 * are much too uneven. One that rested had none.
 */
export function speedOf(
  steps: readonly { readonly x: number; readonly time: number }[],
  now: number,
): number {
  const recent = steps.filter(({ time }) => now - time <= 100);
  const [first, last] = [recent[0], recent.at(-1)];
  return first && last ? ((last.x - first.x) / Math.max(16, last.time - first.time)) * 1000 : 0;
}

function clamp(value: number, low: number, high: number): number {
  return Math.min(Math.max(value, low), high);
}
