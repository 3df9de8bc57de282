import { expect, it } from "vitest";
import { firstFrame, fitFrame, keepInside, moveFrame, resizeFrame } from "./floatingFrame.ts";

const phone = { width: 400, height: 800, top: 0, bottom: 0 };
const wide = 16 / 9;

it.each([
  [wide, phone, 231.1, 130],
  [9 / 16, phone, 146.25, 260],
  [wide, { ...phone, width: 1280 }, 360, 202.5],
  // Wider than the screen: it shrinks.
  [4, phone, 368, 92],
])("opens a window for a picture of %d in the lower right corner", (aspect, space, width, height) => {
  const frame = firstFrame(aspect, space);
  expect(frame.width).toBeCloseTo(width, 1);
  expect(frame.height).toBeCloseTo(height, 1);
  expect(frame.x + frame.width).toBeCloseTo(space.width - 16);
});

it("keeps the opposite corner in place while one is pulled", () => {
  const frame = { x: 100, y: 300, width: 240, height: 135 };
  const larger = resizeFrame(frame, { horizontalSign: -1, verticalSign: -1 }, { x: -40, y: -5 }, phone);
  expect([larger.x, larger.width]).toEqual([60, 280]);
  expect(larger.y + larger.height).toBeCloseTo(435);
  const smallest = resizeFrame(frame, { horizontalSign: 1, verticalSign: 1 }, { x: -200, y: 0 }, phone);
  expect([smallest.x, smallest.y, smallest.height]).toEqual([100, 300, 110]);
});

it("stays inside the screen, clear of what the device covers", () => {
  const space = { ...phone, top: 24, bottom: 30 };
  const frame = firstFrame(wide, space);
  expect(moveFrame(frame, { x: -999, y: -999 }, space)).toMatchObject({ x: 16, y: 40 });
  expect(moveFrame(frame, { x: 0, y: 999 }, space).y).toBeCloseTo(800 - 130 - 30 - 16);
  const tiny = { width: 200, height: 120, top: 0, bottom: 0 };
  const shrunk = keepInside(frame, tiny);
  expect(shrunk.height).toBeLessThanOrEqual(88);
  expect(shrunk.width / shrunk.height).toBeCloseTo(wide);
});

it("takes another picture at its present width", () => {
  const frame = { x: 16, y: 100, width: 240, height: 135 };
  const fitted = fitFrame(frame, 9 / 16, phone);
  expect(fitted.width).toBeCloseTo(240);
  expect(fitted.height).toBeCloseTo(426.7, 1);
});
