import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { GroupAssistantPlacement } from "../../theme/appearanceChoices.ts";
import { chatRowHeight } from "./row/chatRowHeight.ts";

export const searchEntryHeight = 50;

export function visibleRowCount(listHeight: number): number {
  return Math.max(1, Math.ceil(listHeight / chatRowHeight));
}

/** Before which chat of the main list the archive stands. */
export function assistantInsertionIndex(
  chats: readonly ChatSummary[],
  archived: readonly ChatSummary[],
  rowCount: number,
  placement: GroupAssistantPlacement,
): number {
  if (placement === "top") return 0;
  if (placement === "secondScreen") return Math.min(chats.length, rowCount + 1);
  const newest = archived[0]?.lastMessageDate ?? 0;
  const index = newest > 0 ? chats.findIndex((chat) => chat.lastMessageDate < newest) : -1;
  return index < 0 ? chats.length : index;
}

export function isUnread(chat: ChatSummary): boolean {
  return chat.isMarkedAsUnread || (chat.unreadCount > 0 && !chat.isMuted);
}

/** Where the first unread chat begins, below what else scrolls; null when none is loaded. */
export function firstUnreadOffset(
  chats: readonly ChatSummary[],
  /** Null without an archive row. */
  archiveIndex: number | null,
  spaceAbove: number,
): number | null {
  const index = chats.findIndex(isUnread);
  if (index < 0) return null;
  const rows = archiveIndex !== null && index >= archiveIndex ? index + 1 : index;
  return spaceAbove + rows * chatRowHeight;
}
