import type { Point, Rect, Size } from "../../base/logicalPixels.ts";

/** The space that the window floats in, and what of it the device covers at its edges. */
export interface FloatingSpace extends Size {
  readonly top: number;
  readonly bottom: number;
}

const margin = 16;
const lowest = 110;
const tallest = 0.72;

/** Where a window for this picture first appears: small, in the lower right corner. */
export function firstFrame(aspect: number, space: FloatingSpace): Rect {
  const wanted = clamp(0.46 * space.width, 220, 360);
  const height = clamp(wanted / aspect, 130, 260);
  const width = height * aspect;
  return keepInside(
    { x: space.width - width - margin, y: space.height - height - space.bottom - 110, width, height },
    space,
  );
}

/** Another picture takes the window over, at about its present width. */
export function fitFrame(frame: Rect, aspect: number, space: FloatingSpace): Rect {
  const height = clamp(frame.width / aspect, lowest, tallest * space.height);
  return keepInside({ ...frame, height, width: height * aspect }, space);
}

export function moveFrame(frame: Rect, by: Point, space: FloatingSpace): Rect {
  return keepInside({ ...frame, x: frame.x + by.x, y: frame.y + by.y }, space);
}

/** A corner, as the directions in which it grows the window. */
export interface Corner {
  readonly horizontalSign: 1 | -1;
  readonly verticalSign: 1 | -1;
}

/** Pulls one corner; the opposite one stays. */
export function resizeFrame(frame: Rect, corner: Corner, by: Point, space: FloatingSpace): Rect {
  const { horizontalSign, verticalSign } = corner;
  const aspect = frame.width / frame.height;
  const across = by.x * horizontalSign;
  const along = by.y * verticalSign * aspect;
  const wanted = frame.width + (Math.abs(across) > Math.abs(along) ? across : along);
  const room = space.width - 2 * margin;
  const height = clamp(clamp(wanted, Math.min(180, room), room) / aspect, lowest, tallest * space.height);
  const width = height * aspect;
  return keepInside(
    {
      x: frame.x + (horizontalSign < 0 ? frame.width - width : 0),
      y: frame.y + (verticalSign < 0 ? frame.height - height : 0),
      width,
      height,
    },
    space,
  );
}

/** Inside the space with a margin; a window that is too large for it shrinks. */
export function keepInside(frame: Rect, space: FloatingSpace): Rect {
  const room = {
    width: Math.max(1, space.width - 2 * margin),
    height: Math.max(1, space.height - space.top - space.bottom - 2 * margin),
  };
  const scale = Math.min(1, room.width / frame.width, room.height / frame.height);
  const width = frame.width * scale;
  const height = frame.height * scale;
  return {
    x: clamp(frame.x, margin, space.width - width - margin),
    y: clamp(frame.y, space.top + margin, space.height - height - space.bottom - margin),
    width,
    height,
  };
}

/** The upper bound wins where the two cross. */
function clamp(value: number, low: number, high: number): number {
  return Math.min(Math.max(value, low), high);
}
