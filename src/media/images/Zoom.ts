import type { Point } from "../../base/logicalPixels.ts";

/** How a picture lies in its page: every point p of it is at p × scale + (x, y). */
export interface Zoom extends Point {
  readonly scale: number;
}

/** A page and the picture in its middle, which leaves margins at two sides of it. */
export interface Frame {
  readonly width: number;
  readonly height: number;
  readonly marginX: number;
  readonly marginY: number;
}

const largest = 5;

export const unzoomed: Zoom = { x: 0, y: 0, scale: 1 };

/** A picture that is hardly larger than its page still counts as whole. */
export function isZoomed({ scale }: Zoom): boolean {
  return scale > 1.01;
}

/** Another scale, within limits, that leaves the point of the picture under `at` where it is. */
export function zoomAt(zoom: Zoom, at: Point, scale: number, frame: Frame): Zoom {
  const next = Math.min(largest, Math.max(1, scale));
  if (Math.abs(next - zoom.scale) < 0.001) return zoom;
  const along = (point: number, offset: number) => point - ((point - offset) * next) / zoom.scale;
  return kept({ x: along(at.x, zoom.x), y: along(at.y, zoom.y), scale: next }, frame);
}

export function pan(zoom: Zoom, by: Point, frame: Frame): Zoom {
  return kept({ ...zoom, x: zoom.x + by.x, y: zoom.y + by.y }, frame);
}

/** Nothing is ever emptier than around the whole picture: it can't be pushed out of sight. */
function kept({ x, y, scale }: Zoom, { width, height, marginX, marginY }: Frame): Zoom {
  const within = (offset: number, length: number, margin: number) =>
    Math.min(margin * (1 - scale), Math.max((length - margin) * (1 - scale), offset));
  return { x: within(x, width, marginX), y: within(y, height, marginY), scale };
}
