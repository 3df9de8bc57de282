import type { ChatSummary } from "../../tdlib/records/ChatSummary.ts";
import type { GroupAssistantPlacement } from "../../theme/appearanceChoices.ts";

/** Jumps count with this height for a row. */
export const rowPitch = 64.5;
export const searchEntryHeight = 50;

export function visibleRowCount(listHeight: number): number {
  return Math.max(1, Math.ceil(listHeight / rowPitch));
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

/** Where the first unread chat begins; null when none is loaded. `archiveIndex` is null without an archive row. */
export function firstUnreadOffset(
  chats: readonly ChatSummary[],
  archiveIndex: number | null,
  hasSearchEntry: boolean,
): number | null {
  const index = chats.findIndex(isUnread);
  if (index < 0) return null;
  const rows = archiveIndex !== null && index >= archiveIndex ? index + 1 : index;
  return rows * rowPitch + (hasSearchEntry ? searchEntryHeight : 0);
}
