/*
 * Sorts a message into one kind by testing its parts in a fixed order and returning at the first
 * hit. A message can carry several parts, so moving a test changes the result.
 */
import { ChatMessage } from "../../records/ChatMessage.ts";

export type MessageKind =
  | "call"
  | "animatedSticker"
  | "videoSticker"
  | "dice"
  | "video"
  | "sticker"
  | "image"
  | "music"
  | "location"
  | "voice"
  | "checklist"
  | "poll"
  | "contact"
  | "document"
  | "text";

/** The first that fits: the picture of a document is only its preview. */
export function messageKind(message: ChatMessage): MessageKind {
  if (message.isCall) return "call";
  if (message.animatedSticker) return "animatedSticker";
  if (message.videoSticker) return "videoSticker";
  if (ChatMessage.isDice(message)) return "dice";
  if (message.video) return "video";
  if (message.document) return "document";
  // Has to come before the image test, which would take the sticker too. A sticker id without an
  // image goes on to the later tests.
  if (message.stickerFileId && message.image) return "sticker";
  if (message.image) return "image";
  if (message.music) return "music";
  if (message.location) return "location";
  if (message.voice) return "voice";
  if (message.checklist) return "checklist";
  if (message.poll) return "poll";
  if (message.contact) return "contact";
  return "text";
}
