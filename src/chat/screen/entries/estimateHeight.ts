import { ChatMessage } from "../../../records/ChatMessage.ts";
import { estimatedAlbumHeight } from "../../bubbles/album/albumLayout.ts";
import { mediaSize } from "../../bubbles/mediaSizes.ts";
import { messageKind } from "../../bubbles/messageKind.ts";
import type { HeadingEntry } from "./TranscriptEntry.ts";

/** About how high the row of these messages is, until it was drawn. */
export function estimateHeight(
  messages: readonly ChatMessage[],
  width: number,
  showsSenders: boolean,
): number {
  const [message] = messages;
  if (!message) return 0;
  if (messages.length > 1) return estimatedAlbumHeight(messages, width);
  if (message.isService) return message.formerGroupId || message.laterGroupId ? 58 : 38;
  return messageHeight(message, width, showsSenders) + 42 * message.buttonRows.length;
}

export function estimateHeadingHeight({ hasUnreadDivider, time }: HeadingEntry): number {
  return (hasUnreadDivider ? 33 : 0) + (time === undefined ? 0 : 34);
}

function messageHeight(message: ChatMessage, width: number, showsSenders: boolean): number {
  const kind = messageKind(message);
  if (kind === "animatedSticker" || kind === "videoSticker") return 180;
  if (kind === "image" || kind === "video") return mediaSize(message, width).height + 16;
  if (kind === "dice" || kind === "sticker") return 94;
  if (kind === "location") return 200;
  if (kind === "contact") return 140;
  if (kind === "poll") return 110 + 37 * message.poll!.options.length;
  if (kind === "checklist") return 94 + 28 * message.checklist!.tasks.length;
  if (kind !== "text") return 78;
  const charactersPerLine = Math.max(10, Math.floor((width * 0.52) / 7.5));
  const lines = Math.min(60, Math.max(1, Math.ceil(message.text.trim().length / charactersPerLine)));
  const sender = showsSenders && !message.isOutgoing ? 18 : 0;
  const reply = ChatMessage.isReply(message) ? 42 : 0;
  return sender + reply + 30 + 20 * lines;
}
