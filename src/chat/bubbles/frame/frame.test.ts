/*
 * Pins the edges of the view count's steps and of the swipe's arithmetic.
 */
import { expect, it } from "vitest";
import { compactViewCount } from "./compactViewCount.ts";
import { isReply, pulled } from "./swipe.ts";

it.each([
  [999, "999"],
  [1000, "1K"],
  [1260, "1.3K"],
  [9999, "10K"],
  [15_999, "15K"],
  [999_999, "999K"],
  [1_234_567, "1.2M"],
])("%i views are %s", (count, text) => {
  expect(compactViewCount(count)).toBe(text);
});

// From -72 a pull of -10 wants -82: the 10 px beyond 72 count for 3.4, which gives -75.4. The last
// case stops at the limit of 104.
it("follows the finger to the left, then with effort, and never to the right", () => {
  expect(pulled(-20, -30)).toBe(-50);
  expect(pulled(-20, 90)).toBe(0);
  expect(pulled(-72, -10)).toBeCloseTo(-75.4);
  expect(pulled(-100, -500)).toBe(-104);
});

// Exactly -48 is not yet a reply, and a fast flick counts only to the left.
it.each([
  [-50, 0, true],
  [-48, 0, false],
  [-10, -700, true],
  [-10, 700, false],
])("let go at %i px with %i px/s", (offset, speed, expected) => {
  expect(isReply(offset, speed)).toBe(expected);
});
