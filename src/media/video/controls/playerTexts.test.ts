import { expect, test } from "vitest";
import { bytesText, rateText, timeText } from "./playerTexts.ts";

test.each([
  [timeText, 65.9, "01:05"],
  [timeText, 3725, "1:02:05"],
  [bytesText, 0, "0 B"],
  [bytesText, 1023, "1023 B"],
  [bytesText, 1536, "1.5 KB"],
  [bytesText, 10_485_760, "10 MB"],
  [bytesText, 5 * 1024 ** 4, "5120 GB"],
  [rateText, 0, "0 KB/s"],
  [rateText, 1536.2, "1.5 KB/s"],
])("%o of %d is %s", (write, value, text) => {
  expect(write(value)).toBe(text);
});
