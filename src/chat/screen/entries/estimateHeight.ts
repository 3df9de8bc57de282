/*
 * Guesses row heights from the records alone, so that rows not yet drawn can be given room: an
 * album by its layout, a service message by fixed sizes, anything else by the entry for its kind.
 */
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { estimatedAlbumHeight } from "../../bubbles/album/albumLayout.ts";
import { messageKind, messageKinds } from "../../bubbles/messageKinds.ts";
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
  // Each row of buttons adds 42 to the height of the message, so two rows add 84.
  return messageHeight(message, width, showsSenders) + 42 * message.buttonRows.length;
}

export function estimateHeadingHeight({
  hasUnreadDivider,
  time,
}: Pick<HeadingEntry, "hasUnreadDivider" | "time">): number {
  // A time of 0 still counts as one; with both parts the heading is 33 + 34 = 67 high.
  return (hasUnreadDivider ? 33 : 0) + (time === undefined ? 0 : 34);
}

function messageHeight(message: ChatMessage, width: number, showsSenders: boolean): number {
  const { height } = messageKinds[messageKind(message)];
  return typeof height === "number" ? height : height(message, width, showsSenders);
}
