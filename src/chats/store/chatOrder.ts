import type { ChatSummary } from "../../records/ChatSummary.ts";

/** A chat with its order in one list. */
export interface OrderedChat {
  readonly row: ChatSummary;
  readonly order: bigint;
}

const descending = (a: bigint | number, b: bigint | number) => (a === b ? 0 : a > b ? -1 : 1);

/** In the archive and in folders. */
export function compareByOrder(a: OrderedChat, b: OrderedChat): number {
  return (
    descending(a.order, b.order) ||
    descending(a.row.lastMessageDate, b.row.lastMessageDate) ||
    descending(a.row.chatId, b.row.chatId)
  );
}

export function compareInMainList(a: OrderedChat, b: OrderedChat): number {
  return (
    Number(b.row.isProxySponsored) - Number(a.row.isProxySponsored) ||
    Number(b.row.isPinned) - Number(a.row.isPinned) ||
    compareByOrder(a, b)
  );
}
