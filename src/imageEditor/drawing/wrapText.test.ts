import { expect, test } from "vitest";
import { wrapText } from "./wrapText.ts";

test.each([
  ["one two three", ["one two", "three"]],
  ["one\n\ntwo", ["one", "", "two"]],
  ["an unbreakable word", ["an", "unbreaka", "ble word"]],
  ["今日は良い天気ですね", ["今日は良い天気", "ですね"]],
  ["👩‍👩‍👧👩‍👩‍👧", ["👩‍👩‍👧", "👩‍👩‍👧"]],
])("%j is broken into lines", (text, lines) => {
  expect(wrapText(text, 8, (line) => line.length)).toEqual(lines);
});
