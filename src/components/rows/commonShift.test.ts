import { expect, it } from "vitest";
import { commonShift } from "./commonShift.ts";

const seen = { first: 3, keys: ["d", "e", "f", "g", "h"] };

it.each([
  ["nothing moved", "abcdefghij", 0],
  ["a new one came on top", "xabcdefghij", 1],
  ["two came up from below", "jiabcdefgh", 2],
  ["two above have gone", "bdefghij", -2],
  ["the first of them went to the top", "dabcefghij", 0],
  ["the last of them went to the top", "habcdefgij", 1],
  ["another list is shown", "hgfedcba", 0],
  ["the list is empty", "", 0],
])("finds how far the rows moved when %s", (_, rows, shift) => {
  expect(commonShift(seen, rows.length, (index) => rows[index]!)).toBe(shift);
});
