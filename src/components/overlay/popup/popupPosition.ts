import type { Point, Rect, Size } from "../../../base/logicalPixels.ts";

const gap = 6;
const margin = 8;

/** Where a popup lies: below its anchor if there is room, else above, and always inside the space. */
export function popupPosition(anchor: Rect, popup: Size, space: Size): Point {
  const isOnRight = anchor.x + anchor.width / 2 > space.width / 2;
  const x = isOnRight ? anchor.x + anchor.width - popup.width : anchor.x;
  const below = anchor.y + anchor.height + gap;
  const above = anchor.y - gap - popup.height;
  const fitsBelow = below + popup.height + margin <= space.height;
  return {
    x: inside(x, popup.width, space.width),
    y: inside(fitsBelow || above < margin ? below : above, popup.height, space.height),
  };
}

function inside(position: number, length: number, space: number): number {
  return Math.max(margin, Math.min(position, space - margin - length));
}
