import type { Chat } from "../../protocol/generated/td.ts";
import type { TdAccount } from "./TdAccount.ts";

interface ReadState {
  readonly lastReadInboxMessageId: number;
  readonly unreadCount: number;
}

/** Tells the program, and nobody else, how far the user has read in a chat. */
export function readSilently(
  td: Pick<TdAccount, "emitLocalUpdate">,
  { id, type, notification_settings, last_read_inbox_message_id, unread_count, positions }: Chat,
  { lastReadInboxMessageId, unreadCount }: ReadState,
): void {
  td.emitLocalUpdate({
    "@type": "zelkReadSilently",
    chat_id: id,
    message_id: lastReadInboxMessageId,
    told_message_id: last_read_inbox_message_id,
    unread_count,
    left_count: unreadCount,
    chat_type: type,
    notification_settings,
    chat_lists: positions.flatMap(({ list, order }) => (order === "0" ? [] : list)),
  });
}
