import type { ChatSummary } from "../../tdlib/records/ChatSummary.ts";

type Compare = (a: ChatSummary, b: ChatSummary) => number;

const descending = (a: bigint | number, b: bigint | number) => (a === b ? 0 : a > b ? -1 : 1);

function byTime(a: ChatSummary, b: ChatSummary): number {
  return descending(a.lastMessageDate, b.lastMessageDate) || descending(a.chatId, b.chatId);
}

export function compareInMainList(a: ChatSummary, b: ChatSummary): number {
  return (
    Number(b.isProxySponsored) - Number(a.isProxySponsored) ||
    Number(b.isPinned) - Number(a.isPinned) ||
    descending(a.mainOrder, b.mainOrder) ||
    byTime(a, b)
  );
}

export function compareInArchive(a: ChatSummary, b: ChatSummary): number {
  return descending(a.archiveOrder, b.archiveOrder) || byTime(a, b);
}

/** A folder's order comes from its own list of places: being pinned in the main list counts for nothing. */
export function compareInFolder(orders: ReadonlyMap<number, bigint>): Compare {
  const orderOf = (chat: ChatSummary) => orders.get(chat.chatId) ?? 0n;
  return (a, b) => descending(orderOf(a), orderOf(b)) || byTime(a, b);
}
