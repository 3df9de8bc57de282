import type { TdUpdate } from "./TdUpdate.ts";

/**
 * When a group or channel has missed much, TDLib asks Telegram how far it was read. What the user read without a
 * connection isn't known there yet: TDLib forgets it, and so would Telegram.
 */
export class ForgottenReads {
  /** How far TDLib says that each chat is read. */
  private readonly marks = new Map<number, number>();
  /** Up to there nobody knows what was read: TDLib takes all for read in a group that the user is put out of. */
  private readonly emptied = new Map<number, number>();

  constructor(private readonly readAgain: (chatId: number, messageId: number) => void) {}

  follow(update: TdUpdate): void {
    if (update["@type"] === "updateNewChat")
      this.marks.set(update.chat.id, update.chat.last_read_inbox_message_id);
    if (update["@type"] === "updateDeleteMessages" && !update.is_permanent && !update.from_cache)
      this.emptied.set(update.chat_id, this.marks.get(update.chat_id) ?? 0);
    if (update["@type"] !== "updateChatReadInbox") return;
    const { chat_id, last_read_inbox_message_id: mark, unread_count } = update;
    const before = this.marks.get(chat_id) ?? 0;
    this.marks.set(chat_id, mark);
    // A chat that was emptied begins anew, with nothing unread.
    if (mark < before && unread_count > 0 && before > (this.emptied.get(chat_id) ?? 0))
      this.readAgain(chat_id, before);
  }
}
