import { expect, test } from "vitest";
import { photoSize } from "./photoSize.ts";

test.each([
  ["4000x3000", 1280, "1280x960"],
  ["1280x720", 1280, "1280x720"],
  ["5000x2", 1280, "1280x1"],
  ["9000x6000", undefined, "6000x4000"],
])("%s within %s is %s", (from, longestSide, to) => {
  const [width = 0, height = 0] = from.split("x").map(Number);
  const size = photoSize({ width, height }, longestSide);
  expect(`${size.width}x${size.height}`).toBe(to);
});
