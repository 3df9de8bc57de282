import { expect, test } from "vitest";
import { pullPlayer, releasePlayer, speedOf } from "./playerDrag.ts";

test.each([
  ["bar", -40, 0, "stay"],
  ["bar", -200, 0, "close"],
  ["bar", -20, -950, "close"],
  ["bar", 200, 0, "collapse"],
  ["tab", -20, 0, "stay"],
  ["tab", -30, 0, "expand"],
  ["tab", -5, -300, "expand"],
])("a %s pulled by %d and let go at %d: %s", (kind, x, speed, outcome) => {
  expect(releasePlayer({ x, y: 0 }, speed, 400, kind === "tab")).toBe(outcome);
});

test("stays on the screen, and the tab at its edge", () => {
  const screen = { width: 400, height: 800 };
  expect(pullPlayer({ x: 0, y: 0 }, { x: 50, y: -900 }, screen, true)).toEqual({ x: 0, y: 650 });
  expect(pullPlayer({ x: 0, y: 20 }, { x: -500, y: 50 }, screen, true)).toEqual({ x: -120, y: 0 });
  expect(pullPlayer({ x: 0, y: 0 }, { x: 0, y: -10 }, screen, true)).toEqual({ x: 0, y: 180 });
  expect(pullPlayer({ x: 0, y: 0 }, { x: 0, y: -10 }, screen, false)).toEqual({ x: 0, y: 10 });
});

test.each([
  ["a flick", [0, 30, 60, 90], [0, 20, 40, 60], 1500],
  ["a slow pull whose last step came at once after another", [0, 5, 10, 13], [0, 50, 100, 101], 157],
  ["a pull that rested", [0, 80, 160], [-400, -300, -200], 0],
])("%s has its own speed", (_, xs, times, speed) => {
  const steps = xs.map((x, index) => ({ x, time: times[index]! }));
  expect(speedOf(steps, 110)).toBeCloseTo(speed, 0);
});
