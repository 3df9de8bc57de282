/*
 * Carries out what the user does to chats by changing the store and sending requests through it.
 * Reading and pinning change the row first and undo that on a refusal, while deleting and marking
 * as unread wait for the answer. Reading has two sides, the message count and the mark set by
 * hand, with separate requests and separate undoing. The ghost mode policy holds back the requests
 * that would mark messages as read, but not those for the mark.
 */
import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";

/** What the user does to chats of a list. Rows change at once, and back when Telegram refuses. */
export class ChatActions {
  constructor(
    private readonly store: ChatStore,
    private readonly ghostMode: ReadReceiptPolicy,
  ) {}

  /**
   * The chat is looked up again, since the row's copy may be old. Its former values are read after
   * the change, so this relies on `change` leaving the found record as it was. A refusal of one
   * request brings back just its own field.
   */
  async markRead({ chatId }: ChatSummary): Promise<void> {
    const chat = this.store.find(chatId);
    if (!chat || (chat.unreadCount < 1 && !chat.isMarkedAsUnread)) return;
    this.store.change(chatId, { unreadCount: 0, isMarkedAsUnread: false });
    const { unreadCount, isMarkedAsUnread } = chat;
    await Promise.all([
      isMarkedAsUnread && this.setMark(chatId, false).catch(() => this.restore(chatId, { isMarkedAsUnread })),
      unreadCount > 0 && this.readAll(chat).catch(() => this.restore(chatId, { unreadCount })),
    ]);
  }

  /** Also the chats that aren't loaded yet. */
  async markAllRead(): Promise<void> {
    await Promise.all([this.markListRead("main"), this.markListRead("archive")]);
  }

  /** The row follows when Telegram has taken it. */
  async markUnread({ chatId }: ChatSummary): Promise<void> {
    await this.setMark(chatId, true).catch(() => {});
  }

  /** Fails when Telegram refuses; the row is as before then. */
  async togglePin({ chatId }: ChatSummary): Promise<void> {
    // The new state is the opposite of what the store holds, not of what the caller's copy says.
    const chat = this.store.find(chatId);
    if (!chat || chat.isProxySponsored) return;
    const isPinned = !chat.isPinned;
    this.store.change(chatId, { isPinned });
    try {
      await this.store.query({
        "@type": "toggleChatIsPinned",
        chat_list: { "@type": "chatListMain" },
        chat_id: chatId,
        is_pinned: isPinned,
      });
    } catch (error) {
      this.store.change(chatId, { isPinned: chat.isPinned });
      throw error;
    }
  }

  /**
   * A refusal reaches the caller, except that a secret chat has further ways to try first.
   */
  async deleteChat({ chatId, kind, isProxySponsored }: ChatSummary): Promise<void> {
    if (isProxySponsored) return;
    if (kind === "secret") await this.deleteSecretChat(chatId);
    else await this.deleteHistory(chatId, false);
  }

  /**
   * When leaving is refused, the error goes to the caller and the history stays.
   */
  async leaveAndDeleteChat(chat: ChatSummary): Promise<void> {
    if (chat.isProxySponsored) return;
    await this.store.query({ "@type": "leaveChat", chat_id: chat.chatId });
    // The chat is out of the lists now. Channels and public groups have only one history, that of everybody.
    await this.deleteHistory(chat.chatId, false).catch(() => {});
  }

  async joinSponsoredChat({ chatId, isProxySponsored }: ChatSummary): Promise<void> {
    if (isProxySponsored) await this.store.query({ "@type": "joinChat", chat_id: chatId }).catch(() => {});
  }

  /**
   * Clears the loaded rows first, then takes the marks off chat by chat and has the counts read
   * with one request for the whole list.
   */
  private async markListRead(list: "main" | "archive"): Promise<void> {
    const chats = this.store.list(list).map(({ chatId }) => this.store.find(chatId)!);
    const unread = chats.filter((chat) => chat.unreadCount > 0);
    const marked = chats.filter((chat) => chat.isMarkedAsUnread);
    // A chat with both a count and a mark comes up twice here; the second change sets the same
    // values.
    for (const { chatId } of [...unread, ...marked])
      this.store.change(chatId, { unreadCount: 0, isMarkedAsUnread: false });
    // Not awaited: `markAllRead` can be done while these requests are still under way.
    for (const { chatId, isMarkedAsUnread } of marked)
      this.setMark(chatId, false).catch(() => this.restore(chatId, { isMarkedAsUnread }));
    // From here on it is about counts alone. With receipts suppressed, the rows stay at 0 although
    // Telegram wasn't told.
    if (this.ghostMode.suppressReadReceipts) return;
    try {
      await this.store.query({ "@type": "readChatList", chat_list: ChatListRef.toTd(list) });
    } catch {
      for (const { chatId, unreadCount } of unread) this.restore(chatId, { unreadCount });
    }
  }

  private async setMark(chatId: number, isMarked: boolean): Promise<void> {
    await this.store.query({
      "@type": "toggleChatIsMarkedAsUnread",
      chat_id: chatId,
      is_marked_as_unread: isMarked,
    });
  }

  /**
   * Viewing the newest message with `force_read` reads the older ones too, even though the chat
   * isn't open.
   */
  private async readAll({ chatId, lastMessageId }: ChatSummary): Promise<void> {
    let newest = lastMessageId;
    // Without a known last message, Telegram is asked for the chat. If that fails, the error makes
    // `markRead` bring the count back; if there is still no message, nothing is sent.
    if (newest < 1) {
      const chat = await this.store.query({ "@type": "getChat", chat_id: chatId });
      newest = TDParse.chat(chat)?.lastMessageId ?? 0;
    }
    if (newest < 1 || this.ghostMode.suppressReadReceipts) return;
    await this.store.query({
      "@type": "viewMessages",
      chat_id: chatId,
      message_ids: [newest],
      force_read: true,
    });
  }

  /** Telegram may have told something newer while the request was under way: that stays. */
  private restore(chatId: number, old: Partial<Pick<ChatSummary, "unreadCount" | "isMarkedAsUnread">>): void {
    const chat = this.store.find(chatId);
    // With an old count of 5, a row still at 0 gets 5 again, but one that has meanwhile gone to 1
    // keeps the 1.
    if (old.unreadCount && chat?.unreadCount === 0)
      this.store.change(chatId, { unreadCount: old.unreadCount });
    if (old.isMarkedAsUnread) this.store.change(chatId, { isMarkedAsUnread: true });
  }

  /**
   * `revoke` asks to delete the messages for the other side as well.
   */
  private async deleteHistory(chatId: number, revoke: boolean): Promise<void> {
    await this.store.query({
      "@type": "deleteChatHistory",
      chat_id: chatId,
      remove_from_chat_list: true,
      revoke,
    });
  }

  private async deleteSecretChat(chatId: number): Promise<void> {
    // Asked before deleting, because the secret chat's own id is needed for closing it afterwards.
    // A failure here just means that closing is skipped.
    const chat = await this.store.query({ "@type": "getChat", chat_id: chatId }).catch(() => undefined);
    const secretChatId = TdJson.integer(chat?.type, "secret_chat_id");
    // Three ways in turn: delete the chat, delete the history for both sides, delete it for this
    // side. If the last fails too, the error leaves the method and the row stays.
    await this.store
      .query({ "@type": "deleteChat", chat_id: chatId })
      .catch(() => this.deleteHistory(chatId, true))
      .catch(() => this.deleteHistory(chatId, false));
    if (secretChatId !== undefined) {
      await this.store.query({ "@type": "closeSecretChat", secret_chat_id: secretChatId }).catch(() => {});
    }
    this.store.remove(chatId);
  }
}
