import { expect, it } from "vitest";
import { rubberBand, staysOpen } from "./swipe.ts";

it("lets the row follow only partly past its ends", () => {
  const offsets = [100, 0, -160, -200].map((offset) => Math.round(rubberBand(offset, 160) * 10) / 10);
  expect(offsets).toEqual([28, 0, -160, -171.2]);
});

it.each([
  ["slowly past the threshold", -61, 0, true],
  ["slowly, not far enough", -60, 0, false],
  ["a fling to the left", -5, -521, true],
  ["a fling back past the threshold", -150, 361, false],
])("decides whether the row stays open: %s", (_, offset, velocity, isOpen) => {
  expect(staysOpen(offset, velocity, 160)).toBe(isOpen);
});
