import { expect, test } from "vitest";
import { pan, unzoomed, zoomAt } from "./Zoom.ts";

// A wide picture in a tall page: it lies between 250 and 550.
const frame = { width: 400, height: 800, marginX: 0, marginY: 250 };
const edges = ({ y, scale }: typeof unzoomed) => [250 * scale + y, 550 * scale + y];

test("a picture that is looked at closely can't be pushed out of sight", () => {
  const close = zoomAt(unzoomed, { x: 100, y: 300 }, 5, frame);
  expect(300).toBeCloseTo(close.y + 300 * 5);
  expect(edges(pan(close, { x: 0, y: 9000 }, frame))[0]).toBe(250);
  expect(edges(pan(close, { x: 0, y: -9000 }, frame))[1]).toBe(550);
});
