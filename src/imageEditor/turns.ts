import type { Point, Rect, Size } from "../base/logicalPixels.ts";

/** The size of a picture after some quarter turns. */
export function turnedSize({ width, height }: Size, turns: number): Size {
  return turns % 2 === 0 ? { width, height } : { width: height, height: width };
}

/** Where a part of a picture lies after one quarter turn clockwise. */
export function turnedPart({ x, y, width, height }: Rect, picture: Size): Rect {
  return { x: picture.height - y - height, y: x, width: height, height: width };
}

type Matrix = [number, number, number, number, number, number];

/** What quarter turns clockwise do to the points of a picture, in the order that a canvas wants it. */
export function turnMatrix({ width, height }: Size, turns: number): Matrix {
  const matrices: Matrix[] = [
    [1, 0, 0, 1, 0, 0],
    [0, 1, -1, 0, height, 0],
    [-1, 0, 0, -1, width, height],
    [0, -1, 1, 0, 0, width],
  ];
  return matrices[turns % 4]!;
}

/** Where a point of the turned picture lies in the picture as it was. */
export function unturnedPoint({ x, y }: Point, size: Size, turns: number): Point {
  const [a, b, c, d, e, f] = turnMatrix(turnedSize(size, turns), 4 - turns);
  return { x: a * x + c * y + e, y: b * x + d * y + f };
}
