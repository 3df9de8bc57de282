import { expect, test } from "vitest";
import { streamRange } from "./streamRange.ts";

const large = 10 * 1024 * 1024;

test.each([
  [undefined, large, 0, 2_097_151],
  ["bytes=0-", large, 0, 2_097_151],
  ["bytes=100-199", large, 100, 199],
  ["bytes=500-100", large, 500, 500],
  ["bytes=-500", 1000, 500, 999],
  ["bytes=-5000", 1000, 0, 999],
  ["bytes=-0", 1000, 0, 999],
  ["bytes=-", 1000, 0, 999],
  ["bytes=200-300,400-500", 1000, 200, 300],
  ["bytes=99999-", 1000, 999, 999],
  ["items=5-6", 1000, 0, 999],
])("answers %s of %d bytes", (header, size, start, end) => {
  expect(streamRange(header, size)).toEqual({ start, end });
});
