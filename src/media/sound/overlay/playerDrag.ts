import type { Point } from "../../../base/logicalPixels.ts";
import type { LogicalSize } from "../../../theme/root/LogicalScreen.ts";

/** Where the player lies: pulled aside by x, and above the lower edge by y. */
export type PlayerPlace = Point;

/** Above the highest place there is still room for the player itself. */
const roomAbove = 150;
const tabReach = 120;

/** The bar goes both ways, the tab only to the left. */
export function pullPlayer(place: PlayerPlace, by: Point, screen: LogicalSize, isTab: boolean): PlayerPlace {
  return {
    x: clamp(place.x + by.x, isTab ? -tabReach : -screen.width, isTab ? 0 : screen.width),
    y: clamp(place.y - by.y, 0, Math.max(0, screen.height - roomAbove)),
  };
}

/** What letting go does; the speed is in pixels a second, to the right. */
export function releasePlayer(
  { x }: PlayerPlace,
  speed: number,
  width: number,
  isTab: boolean,
): "close" | "collapse" | "expand" | "stay" {
  if (isTab) return x < -28 || speed < -260 ? "expand" : "stay";
  if (x <= -width / 2 || speed < -900) return "close";
  return x >= width / 2 || speed > 900 ? "collapse" : "stay";
}

function clamp(value: number, low: number, high: number): number {
  return Math.min(Math.max(value, low), high);
}
