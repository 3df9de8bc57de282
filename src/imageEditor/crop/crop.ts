import type { Point, Rect, Size } from "../../base/logicalPixels.ts";

/** What a drag has hold of. */
export type CropGrip = "move" | "topLeft" | "topRight" | "bottomLeft" | "bottomRight";

/** In pixels of the picture. */
const smallest = 90;
/** In pixels of the screen: a finger needn't hit the corner itself. */
const reach = 28;

/** The whole picture, or the square in its middle. */
export function defaultCrop({ width, height }: Size, isSquare: boolean): Rect {
  if (!isSquare) return { x: 0, y: 0, width, height };
  const side = Math.min(width, height);
  return { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side };
}

/** What lies under a point of the screen, for a crop that is given in pixels of the screen too. */
export function gripAt(at: Point, { x, y, width, height }: Rect): CropGrip | null {
  const corners = [
    ["topLeft", x, y],
    ["topRight", x + width, y],
    ["bottomLeft", x, y + height],
    ["bottomRight", x + width, y + height],
  ] as const;
  const corner = corners.find(([, left, top]) => Math.hypot(at.x - left, at.y - top) <= reach);
  if (corner) return corner[0];
  const isInside = at.x >= x && at.x < x + width && at.y >= y && at.y < y + height;
  return isInside ? "move" : null;
}

/** The crop that a drag by `by` makes of `crop`. It stays inside the picture, and never gets too small to be seen. */
export function dragCrop(crop: Rect, grip: CropGrip, by: Point, picture: Size, isSquare: boolean): Rect {
  if (Math.min(picture.width, picture.height) < smallest) return crop;
  if (grip === "move") {
    return {
      ...crop,
      x: between(0, crop.x + by.x, picture.width - crop.width),
      y: between(0, crop.y + by.y, picture.height - crop.height),
    };
  }
  const isLeft = grip.endsWith("Left");
  const isTop = grip.startsWith("top");
  // The corner across from the dragged one stays where it is.
  const room = {
    width: isLeft ? crop.x + crop.width : picture.width - crop.x,
    height: isTop ? crop.y + crop.height : picture.height - crop.y,
  };
  let width = between(smallest, crop.width + (isLeft ? -by.x : by.x), room.width);
  let height = between(smallest, crop.height + (isTop ? -by.y : by.y), room.height);
  if (isSquare) width = height = Math.min(width, height);
  return {
    x: isLeft ? crop.x + crop.width - width : crop.x,
    y: isTop ? crop.y + crop.height - height : crop.y,
    width,
    height,
  };
}

function between(least: number, value: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}
