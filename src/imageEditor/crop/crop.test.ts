/*
 * Checks the geometry of the crop with plain numbers: how a drag moves or resizes it within the
 * picture's edges and the smallest size, and what a point takes hold of.
 */
import { expect, test } from "vitest";
import { type CropGrip, defaultCrop, dragCrop, gripAt } from "./crop.ts";

const picture = { width: 1000, height: 600 };
const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

// Name, grip, crop, whether it is square, drag, expected crop. In the fifth row the drag asks for
// 390 by 390, but the fixed corner at 500, 350 leaves a height of 350, so that becomes the side.
test.each<[string, CropGrip, number[], boolean, [number, number], number[]]>([
  ["moves, and stops at the edge", "move", [100, 100, 200, 200], false, [900, -50], [800, 50, 200, 200]],
  ["grows to the edge", "bottomRight", [100, 100, 200, 200], false, [50, 900], [100, 100, 250, 500]],
  ["never gets too small", "topLeft", [100, 100, 200, 300], false, [500, 10], [210, 110, 90, 290]],
  ["a square doesn't grow sideways", "bottomRight", [0, 0, 300, 300], true, [100, 0], [0, 0, 300, 300]],
  [
    "a square grows as far as both sides can",
    "topLeft",
    [200, 50, 300, 300],
    true,
    [-90, -90],
    [150, 0, 350, 350],
  ],
  ["the corner across stays", "bottomLeft", [200, 50, 300, 300], true, [20, -40], [240, 50, 260, 260]],
])("%s", (_, grip, [x, y, width, height], isSquare, [byX, byY], expected) => {
  const crop = rect(x!, y!, width!, height!);
  const next = dragCrop(crop, grip, { x: byX, y: byY }, picture, isSquare);
  // Needs the keys of the result in the order x, y, width, height.
  expect(Object.values(next)).toEqual(expected);
});

test("a picture that is too small isn't cropped", () => {
  const tiny = { width: 300, height: 60 };
  const crop = defaultCrop(tiny, true);
  expect(crop).toEqual(rect(120, 0, 60, 60));
  for (const grip of ["move", "topLeft"] as const)
    expect(dragCrop(crop, grip, { x: 30, y: 30 }, tiny, true)).toEqual(crop);
});

// A corner reaches 28 pixels: 75 is 25 away from it, while 70 is 30 away and outside the crop.
test.each([
  [[95, 95], "topLeft"],
  [[75, 100], "topLeft"],
  [[70, 100], null],
  [[128, 129], "move"],
  [[310, 290], "bottomRight"],
] as const)("at %j a drag has hold of %s", ([x, y], grip) => {
  expect(gripAt({ x, y }, rect(100, 100, 200, 200))).toBe(grip);
});
