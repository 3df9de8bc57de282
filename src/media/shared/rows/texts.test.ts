/*
 * Checks where a message without a link preview leads: to an https address in its text, to the
 * address behind an entity, to the words that an entity marks, or else to the text itself.
 */
import { expect, test } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { linkAddress } from "./texts.ts";

const textUrl = { offset: 4, length: 5, type: "textEntityTypeTextUrl", url: "https://example.org/plan" };

test.each([
  ["Look: https://example.org/a b", [], "https://example.org/a"],
  ["The plans", [textUrl], "https://example.org/plan"],
  ["See example.org/b now", [{ offset: 4, length: 13, type: "textEntityTypeUrl" }], "example.org/b"],
  ["example.org", [], "example.org"],
])("%j leads to an address", (text, textEntities, address) => {
  expect(linkAddress(ChatMessage.create({ id: 1, text, textEntities }))).toBe(address);
});
