import { expect, test } from "vitest";
import { pullPlayer, releasePlayer } from "./playerDrag.ts";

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
});
