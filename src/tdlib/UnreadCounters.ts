import { TdJson } from "./TdJson.ts";
import type { TdObject } from "./TdObject.ts";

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

  ingest(clientId: number, update: TdObject): void {
    const isOfChats = update["@type"] === "updateUnreadChatCount";
    if (!isOfChats && update["@type"] !== "updateUnreadMessageCount") return;
    if (!isOfMainList(update)) return;
    const count = TdJson.integer(update, "unread_unmuted_count") ?? 0;
    this.change(clientId, isOfChats ? { chatCount: count } : { messageCount: count });
  }

  /** The program read a chat before TDLib reports the new counts. */
  applyLocalDelta(clientId: number, update: TdObject): void {
    if (update["@type"] !== "zelkUnreadDelta" || !isOfMainList(update)) return;
    const old = this.of(clientId);
    this.change(clientId, {
      chatCount: Math.max(0, old.chatCount + (TdJson.integer(update, "chat_delta") ?? 0)),
      messageCount: Math.max(0, old.messageCount + (TdJson.integer(update, "message_delta") ?? 0)),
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

function isOfMainList(update: TdObject): boolean {
  const list = TdJson.obj(update, "chat_list");
  return list !== undefined && list["@type"] === "chatListMain";
}
