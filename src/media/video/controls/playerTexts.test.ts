/*
 * Checks that part seconds are dropped and that hours appear only once they are reached.
 */
import { expect, test } from "vitest";
import { rateText, timeText } from "./playerTexts.ts";

test.each([
  [timeText, 65.9, "01:05"],
  [timeText, 3725, "1:02:05"],
  [rateText, 0, "0 KB/s"],
  [rateText, 1536.2, "1.5 KB/s"],
])("%o of %d is %s", (write, value, text) => {
  expect(write(value)).toBe(text);
});
