/*
 * Feeds made-up finger paths to `BackSwipe` and checks which of them count as going back.
 */
import { expect, it } from "vitest";
import { BackSwipe } from "./BackSwipe.ts";

it.each([
  { dx: 100, dy: 30, speed: 600, isBack: true },
  { dx: 100, dy: 30, speed: 300, isBack: false },
  { dx: 120, dy: 0, speed: 100, isBack: true },
  { dx: 100, dy: 70, speed: 900, isBack: false },
  { dx: -300, dy: 0, speed: 2000, isBack: false },
  { dx: 70, dy: 0, speed: 2000, isBack: false },
  { dx: 200, dy: 0, speed: 600, rest: 500, isBack: false },
])("goes back: $dx to the right, $dy down, $speed px/s: $isBack", ({ dx, dy, speed, rest = 0, isBack }) => {
  const swipe = new BackSwipe({ x: 0, y: 0, time: 0 });
  // The speed is horizontal only: 100 px at 600 px/s take about 167 ms.
  const time = (Math.abs(dx) / speed) * 1000;
  // Twenty even steps leave points within the last moments, from which the speed is measured.
  // `rest` delays them all.
  for (let part = 1; part <= 20; part++)
    swipe.move({ x: (dx * part) / 20, y: (dy * part) / 20, time: rest + (time * part) / 20 });
  expect(swipe.isBack).toBe(isBack);
});
