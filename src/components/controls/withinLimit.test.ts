import { expect, test } from "vitest";
import { withinLimit } from "./withinLimit.ts";

const family = "👨‍👩‍👧‍👦";

/** The caret is where the bar stands. */
test.each([
  ["a family is one letter", "ab|", `ab${family}|`, 3, `ab${family}|`],
  ["what is pasted is cut between letters", "a|", `a${family}${family}|`, 2, `a${family}|`],
  ["what is typed into a full text is refused, wherever that is", "abc|def", "abcx|def", 6, "abc|def"],
  ["an emoji is refused as a whole", "ab|😀", "ab😁|😀", 3, "ab|😀"],
  ["what is pasted over a part fills its room", "abcdef", "axyz|def", 6, "axy|def"],
  ["a text that was too long can be shortened bit by bit", "abcdef|", "abcde|", 3, "abcde|"],
  ["and can't grow", "abcdef|", "abcdefg|", 3, "abcdef|"],
])("%s", (_, before, changed, limit, expected) => {
  const [caret, next] = [changed.indexOf("|"), changed.replace("|", "")];
  const { text, caret: at } = withinLimit({ before: before.replace("|", ""), next, caret }, limit);
  expect(`${text.slice(0, at)}|${text.slice(at)}`).toBe(expected);
});
