/*
 * Pins down that the limit counts letters as readers see them, and that a text already over it may
 * shrink but not grow.
 */
import { expect, test } from "vitest";
import { withinLimit } from "./withinLimit.ts";

/**
 * Several code points joined into one visible letter.
 */
const family = "👨‍👩‍👧‍👦";

test.each([
  ["a family is one letter", `ab${family}`, "ab", 3, `ab${family}`],
  ["what is pasted is cut between letters", `a${family}${family}`, "a", 2, `a${family}`],
  ["a text that was too long can be shortened bit by bit", "abcde", "abcdef", 3, "abcde"],
  ["and can't grow", "abcdefg", "abcdef", 3, "abcdef"],
])("%s", (_, next, before, limit, expected) => {
  expect(withinLimit(next, before, limit)).toBe(expected);
});
