import { expect, it } from "vitest";
import { actionTops } from "./actionTops.ts";

const heights = { reactions: 48, menu: 148 };

it.each([
  ["below a message with room below", { y: 100, height: 50 }, heights, { reactions: 158, menu: 214 }],
  ["above one at the foot", { y: 700, height: 50 }, heights, { reactions: 488, menu: 544 }],
  [
    "over the middle of one that fills the screen",
    { y: 50, height: 740 },
    heights,
    { reactions: 318, menu: 374 },
  ],
  [
    "inside the screen for one that hangs out of it",
    { y: -3000, height: 3700 },
    heights,
    { reactions: 8, menu: 64 },
  ],
  ["inside the screen for one above it", { y: -900, height: 50 }, heights, { reactions: 8, menu: 64 }],
  ["in the middle without a rectangle", undefined, heights, { reactions: 298, menu: 354 }],
  [
    "without a gap when there are no reactions",
    { y: 100, height: 50 },
    { reactions: 0, menu: 82 },
    { reactions: 158, menu: 158 },
  ],
])("%s", (_what, message, sizes, tops) => {
  expect(actionTops(800, message, sizes)).toEqual(tops);
});
