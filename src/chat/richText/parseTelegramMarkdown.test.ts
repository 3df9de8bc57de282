import { expect, it } from "vitest";
import { parseTelegramMarkdown } from "./parseTelegramMarkdown.ts";

it.each([
  ["plain", "plain", []],
  ["**bold** and *it*", "bold and it", ["Bold 0 4", "Italic 9 2"]],
  ["```js\nx```", "x", ["PreCode 0 1"]],
  ["**a *b* c**", "a *b* c", ["Bold 0 7"]],
  ["~~a~~ ~b~ __c c__ `d`", "a ~b~ c c d", ["Strikethrough 0 1", "Underline 6 3", "Code 10 1"]],
  ["**open", "**open", []],
  ["**one* more", "*one more", ["Italic 1 3"]],
  ["** ** ****", "** ** ****", []],
  ["snake_case_name", "snake_case_name", []],
  ["😀 *a*", "😀 a", ["Italic 3 1"]],
])("%j", (source, text, marks) => {
  const parsed = parseTelegramMarkdown(source);
  const found = parsed.entities.map(
    ({ offset, length, type }) => `${type?.["@type"].replace("textEntityType", "")} ${offset} ${length}`,
  );
  expect([parsed.text, found]).toEqual([text, marks]);
});
