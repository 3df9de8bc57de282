import type { Point, Rect, Size } from "../../base/logicalPixels.ts";

/** The space that the window floats in, and what of it the device covers at its edges. */
export interface FloatingSpace extends Size {
  readonly top: number;
  readonly bottom: number;
}

const margin = 16;
const lowest = 110;
const tallest = 0.72;
/** How far into the window a corner can be pulled by. */
const cornerSize = 36;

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

/** A corner, with the directions in which it grows the window. */
export interface Corner {
  readonly name: string;
  readonly horizontalSign: 1 | -1;
  readonly verticalSign: 1 | -1;
}

export const corners: readonly Corner[] = [
  { name: "topLeft", horizontalSign: -1, verticalSign: -1 },
  { name: "topRight", horizontalSign: 1, verticalSign: -1 },
  { name: "bottomLeft", horizontalSign: -1, verticalSign: 1 },
  { name: "bottomRight", horizontalSign: 1, verticalSign: 1 },
];

/** The corner that a place in a window of this size belongs to, if it is near one. */
export function cornerAt({ x, y }: Point, { width, height }: Size): Corner | undefined {
  const isNear = (sign: number, at: number, length: number) => (sign < 0 ? at : length - at) <= cornerSize;
  return corners.find(
    ({ horizontalSign, verticalSign }) => isNear(horizontalSign, x, width) && isNear(verticalSign, y, height),
  );
}

/** Pulls one corner; the opposite one stays. */
export function resizeFrame(
  frame: Rect,
  corner: Omit<Corner, "name">,
  by: Point,
  space: FloatingSpace,
): Rect {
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
