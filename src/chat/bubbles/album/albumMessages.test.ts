import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { albumMenuMessage } from "./albumMessages.ts";

const photo = (id: number, fields: Partial<ChatMessage>) =>
  ChatMessage.create({ id, contentType: "messagePhoto", isPlaceholder: !fields.text, ...fields });

it.each([
  [
    "an own caption before another's",
    [photo(1, { text: "a" }), photo(2, { text: "b", isOutgoing: true })],
    2,
  ],
  ["a caption before what can be edited", [photo(1, { canBeEdited: true }), photo(2, { text: "b" })], 2],
  ["what can be edited before the first", [photo(1, {}), photo(2, { canBeEdited: true })], 2],
  ["else the first", [photo(1, {}), photo(2, {})], 1],
])("the menu of an album takes %s", (_, messages, id) => {
  expect(albumMenuMessage(messages).id).toBe(id);
});
