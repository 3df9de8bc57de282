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
  ["what was pressed, when that has a caption", [photo(1, { text: "a" }), photo(2, { text: "b" })], 2, 2],
  ["the caption of another, when that has none", [photo(1, { text: "a" }), photo(2, {})], 1, 2],
])("the menu of an album takes %s", (_, messages, id, pressed?: number) => {
  const pressedMessage = messages.find((message) => message.id === pressed);
  expect(albumMenuMessage(messages, pressedMessage).id).toBe(id);
});
