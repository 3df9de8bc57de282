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
    const isOfChats = update["@type"] === "updateUnreadChatCount";
    if (!isOfChats && update["@type"] !== "updateUnreadMessageCount") return;
    if (update.chat_list["@type"] !== "chatListMain") return;
    const count = update.unread_unmuted_count;
    this.change(clientId, isOfChats ? { chatCount: count } : { messageCount: count });
  }

  /** The program read a chat before TDLib reports the new counts. */
  applyLocalDelta(clientId: number, update: TdUpdate): void {
    if (update["@type"] !== "zelkUnreadDelta" || update.chat_list["@type"] !== "chatListMain") return;
    const old = this.of(clientId);
    this.change(clientId, {
      chatCount: Math.max(0, old.chatCount + update.chat_delta),
      messageCount: Math.max(0, old.messageCount + update.message_delta),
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
