import { expect, test } from "vitest";
import { isTooLong, photoSize } from "./photoSize.ts";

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

test.each([
  ["a long screenshot", 1080, 15_000, true],
  ["a screenshot of a phone", 1170, 2532, false],
  ["a wide view", 16_000, 3800, false],
  ["a banner", 1400, 200, false],
  ["a line that Telegram refuses", 900, 20, true],
])("%s is too long for a photo: %s × %s, %s", (_, width, height, expected) => {
  expect(isTooLong({ width, height })).toBe(expected);
});
