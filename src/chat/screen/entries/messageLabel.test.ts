import { expect, it } from "vitest";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { messageLabel } from "./messageLabel.ts";

const date = new Date(2001, 1, 3, 4, 5).getTime() / 1000;

it.each<[Partial<ChatMessage>, boolean, string]>([
  [{ text: "Hi" }, false, "Ana, 2001/02/03 04:05, Hi"],
  [{ text: "Hi", senderName: "Ben", isEdited: true }, false, "Ben, 2001/02/03 04:05, Hi, edited"],
  [{ text: "Hi", isOutgoing: true }, false, "Me, 2001/02/03 04:05, Hi, sent"],
  [{ text: "Hi", isOutgoing: true }, true, "Me, 2001/02/03 04:05, Hi, read"],
  [{ text: "Hi", isOutgoing: true, isFailed: true }, false, "Me, 2001/02/03 04:05, Hi, not sent"],
  [{ text: "The lake", contentType: "messagePhoto" }, false, "Ana, 2001/02/03 04:05, [Image] The lake"],
  [{ text: "[Video]", contentType: "messageVideo" }, false, "Ana, 2001/02/03 04:05, [Video]"],
  // In a chat whose messages vanish, a text does so without being opened.
  [{ text: "Hi", secondsOpen: 10 }, false, "Ana, 2001/02/03 04:05, Hi"],
  [
    { text: "Me", contentType: "messagePhoto", isVanishing: true, secondsOpen: 10 },
    false,
    "Ana, 2001/02/03 04:05, [Image] Me, Gone 10 seconds after it is opened",
  ],
  [
    { contentType: "messageVoiceNote", voice: { duration: 9 }, isOutgoing: true, isSeenOnce: true },
    false,
    "Me, 2001/02/03 04:05, [Voice], Can be heard once, sent",
  ],
  [{ text: "Ana joined", isService: true }, false, "Ana joined"],
  [
    { text: "He did it", textEntities: [{ type: "textEntityTypeSpoiler", offset: 0, length: 2 }] },
    false,
    "Ana, 2001/02/03 04:05, ••• did it",
  ],
])("tells of %o", (fields, isRead, label) => {
  const message = ChatMessage.create({ id: 1, date, ...fields });
  expect(messageLabel([message], { chatTitle: "Ana", isRead })).toBe(label);
});
