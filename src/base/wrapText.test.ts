import { expect, test } from "vitest";
import { wrapText } from "./wrapText.ts";

const width = (text: string) => [...new Intl.Segmenter().segment(text)].length;

test.each([
  ["the quick brown fox", 9, ["the quick", "brown fox"]],
  ["a https://example.org/path", 10, ["a", "https://ex", "ample.org/", "path"]],
  ["「今日は」会議です。", 4, ["「今日", "は」会議", "です。"]],
  ["明日、東京", 4, ["明日、", "東京"]],
  ["👩‍👩‍👧👩‍👩‍👧👩‍👩‍👧", 2, ["👩‍👩‍👧👩‍👩‍👧", "👩‍👩‍👧"]],
  ["नमस्ते दुनिया", 4, ["नमस्ते", "दुनिया"]],
  ["one\n\ntwo", 8, ["one", "", "two"]],
  ["an unbreakable word", 8, ["an", "unbreaka", "ble word"]],
  ["  ", 5, []],
])("breaks %j within %i", (text, limit, lines) => {
  expect(wrapText(text, limit, width)).toEqual(lines);
});
