import { expect, it } from "vitest";
import { isEmojiOnlyText } from "./isEmojiOnlyText.ts";

it.each([
  ["👍👍", true],
  ["👍 👍🏽\n👩‍👩‍👧‍👦", true],
  ["1️⃣2️⃣", true],
  ["🇸🇪❤️", true],
  ["👍", false],
  ["👍👍 yes", false],
  ["12", false],
  ["👍1", false],
  [" ", false],
])("%j: %s", (text, isOnlyEmoji) => {
  expect(isEmojiOnlyText(text)).toBe(isOnlyEmoji);
});
