import type { ChatMessage } from "../../../tdlib/records/ChatMessage.ts";
import { estimatedAlbumHeight } from "../../bubbles/album/albumLayout.ts";
import { mediaSize } from "../../bubbles/mediaSizes.ts";
import { messageKind } from "../../bubbles/messageKind.ts";
import type { TranscriptEntry } from "./TranscriptEntry.ts";

/** About how high a row is, until it was drawn. */
export function estimateHeight(
  entry: TranscriptEntry,
  messages: readonly ChatMessage[],
  width: number,
  showsSenders: boolean,
): number {
  const around = (entry.hasUnreadDivider ? 33 : 0) + (entry.separatorTime === undefined ? 0 : 34);
  const [message] = messages;
  if (!message) return around;
  if (messages.length > 1) return around + estimatedAlbumHeight(messages, width);
  return around + (message.isService ? 38 : messageHeight(message, width, showsSenders));
}

function messageHeight(message: ChatMessage, width: number, showsSenders: boolean): number {
  const kind = messageKind(message);
  if (kind === "animatedSticker" || kind === "videoSticker") return 180;
  if (kind === "image" || kind === "video") return mediaSize(message, width).height + 16;
  if (kind === "dice" || kind === "sticker") return 94;
  if (kind !== "text" && kind !== "checklist") return 78;
  const charactersPerLine = Math.max(10, Math.floor((width * 0.52) / 7.5));
  const lines = Math.min(60, Math.max(1, Math.ceil(message.text.trim().length / charactersPerLine)));
  const sender = showsSenders && !message.isOutgoing ? 18 : 0;
  const reply = message.replyToMessageId === undefined ? 0 : 42;
  return sender + reply + 30 + 20 * lines + 38 * message.buttonRows.length;
}
