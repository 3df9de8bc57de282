import type { TdUpdate } from "./TdUpdate.ts";

/** Unread, unmuted chats and messages of an account's main chat list. */
export interface TdUnreadCounts {
  readonly chatCount: number;
  readonly messageCount: number;
}

/** Also stands for counts that have not arrived yet. */
export const noUnread: TdUnreadCounts = { chatCount: 0, messageCount: 0 };

export class UnreadCounters {
  private readonly counts = new Map<number, TdUnreadCounts>();

  constructor(private readonly onChange: () => void) {}

  of(clientId: number): TdUnreadCounts {
    return this.counts.get(clientId) ?? noUnread;
  }

  ingest(clientId: number, update: TdUpdate): void {
    if (!("chat_list" in update) || update.chat_list["@type"] !== "chatListMain") return;
    const { chatCount, messageCount } = this.of(clientId);
    if (update["@type"] === "updateUnreadChatCount")
      this.change(clientId, { chatCount: update.unread_unmuted_count });
    else if (update["@type"] === "updateUnreadMessageCount")
      this.change(clientId, { messageCount: update.unread_unmuted_count });
    // The program read a chat before TDLib reports the new counts.
    else if (update["@type"] === "zelkUnreadDelta")
      this.change(clientId, {
        chatCount: Math.max(0, chatCount + update.chat_delta),
        messageCount: Math.max(0, messageCount + update.message_delta),
      });
  }

  forget(clientId: number): void {
    if (this.counts.delete(clientId)) this.onChange();
  }

  private change(clientId: number, change: Partial<TdUnreadCounts>): void {
    const old = this.of(clientId);
    const next = { ...old, ...change };
    if (next.chatCount === old.chatCount && next.messageCount === old.messageCount) return;
    this.counts.set(clientId, next);
    this.onChange();
  }
}
