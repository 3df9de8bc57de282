import type { Chat } from "../../protocol/generated/td.ts";
import type { TdAccount } from "./TdAccount.ts";

interface ReadState {
  readonly lastReadInboxMessageId: number;
  readonly unreadCount: number;
  readonly isMuted: boolean;
}

/** Tells the program, and nobody else, how far the user has read in a chat. */
export function readSilently(
  td: Pick<TdAccount, "emitLocalUpdate">,
  { id, unread_count, positions }: Chat,
  { lastReadInboxMessageId, unreadCount, isMuted }: ReadState,
): void {
  td.emitLocalUpdate({
    "@type": "zelkReadSilently",
    chat_id: id,
    message_id: lastReadInboxMessageId,
    unread_count,
    left_count: unreadCount,
    is_muted: isMuted,
    chat_lists: positions.flatMap(({ list, order }) => (order === "0" ? [] : list)),
  });
}
