import { describe, expect, it } from "vitest";
import { ChatMessage } from "./ChatMessage.ts";

describe("what the composer loads for an edit", () => {
  it.each([
    ["a captionless photo", "messagePhoto", "", ""],
    ["a caption in brackets", "messagePhoto", "[a secret]", "[a secret]"],
    ["a text in brackets", "messageText", "[x]", "[x]"],
    ["a caption with blanks around it", "messageVideo", " hi ", " hi "],
  ])("%s", (_name, contentType, sourceText, expected) => {
    const message = ChatMessage.create({ id: 1, contentType, text: "shown", sourceText });
    expect(ChatMessage.editableComposerText(message)).toBe(expected);
  });
});

it("offers editing for own or editable texts and captions only", () => {
  const canEdit = (fields: Partial<ChatMessage>) =>
    ChatMessage.canEditInComposer(ChatMessage.create({ id: 1, ...fields }));
  expect(canEdit({ isOutgoing: true, contentType: "messageText" })).toBe(true);
  expect(canEdit({ canBeEdited: true, contentType: "messageVoiceNote" })).toBe(true);
  expect(canEdit({ contentType: "messageText" })).toBe(false);
  expect(canEdit({ isOutgoing: true, contentType: "messagePoll" })).toBe(false);
  expect(canEdit({ isOutgoing: true })).toBe(false);
});

it("counts a video without a picture as no album media", () => {
  const video = ChatMessage.create({ id: 1, contentType: "messageVideo" });
  expect(ChatMessage.isAlbumMedia(video)).toBe(false);
  expect(ChatMessage.isAlbumMedia({ ...video, image: { id: 5 } })).toBe(true);
  expect(ChatMessage.isAlbumMedia({ ...video, contentType: "messageDocument" })).toBe(true);
});
