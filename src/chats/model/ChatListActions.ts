import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";

/** What the user does to chats of a list. Rows change at once, and back when Telegram refuses. */
export class ChatListActions {
  constructor(
    private readonly store: ChatStore,
    private readonly ghostMode: ReadReceiptPolicy,
  ) {}

  async markRead({ chatId }: ChatSummary): Promise<void> {
    const chat = this.store.find(chatId);
    if (!chat || (chat.unreadCount < 1 && !chat.isMarkedAsUnread)) return;
    this.store.change(chatId, { unreadCount: 0, isMarkedAsUnread: false });
    const { unreadCount, isMarkedAsUnread } = chat;
    await Promise.all([
      isMarkedAsUnread && this.orRestore(this.setMark(chatId, false), chatId, { isMarkedAsUnread }),
      unreadCount > 0 && this.orRestore(this.readAll(chat), chatId, { unreadCount }),
    ]);
  }

  /** Also the chats that aren't loaded yet, unless nobody may learn of it. */
  async markListRead(list: "main" | "archive"): Promise<void> {
    const chats = this.store.list(list).map(({ chatId }) => this.store.find(chatId)!);
    const unread = chats.filter((chat) => chat.unreadCount > 0);
    const marked = chats.filter((chat) => chat.isMarkedAsUnread);
    for (const { chatId } of [...unread, ...marked])
      this.store.change(chatId, { unreadCount: 0, isMarkedAsUnread: false });
    const unmarking = marked.map(({ chatId, isMarkedAsUnread }) =>
      this.orRestore(this.setMark(chatId, false), chatId, { isMarkedAsUnread }),
    );
    await Promise.all([...unmarking, this.readList(list, unread)]);
  }

  /** The row follows when Telegram has taken it. */
  markUnread({ chatId }: ChatSummary): Promise<void> {
    return this.setMark(chatId, true);
  }

  /** From how the user saw it. Fails when Telegram refuses; the row is as before then. */
  async togglePin({ chatId, isPinned, isProxySponsored }: ChatSummary): Promise<void> {
    if (!isProxySponsored) await this.store.switches.setPinned(chatId, !isPinned);
  }

  async deleteChat({ chatId, kind, isProxySponsored }: ChatSummary): Promise<void> {
    if (isProxySponsored) return;
    const { partings } = this.store;
    await (kind === "secret" ? partings.deleteSecretChat(chatId) : partings.deleteChat(chatId));
  }

  async leaveAndDeleteChat({ chatId, isProxySponsored }: ChatSummary): Promise<void> {
    if (isProxySponsored) return;
    await this.store.partings.leave(chatId);
    // The chat is out of the lists now. Channels and public groups have only one history, that of everybody.
    await this.store.partings.deleteChat(chatId).catch(() => {});
  }

  async joinSponsoredChat({ chatId, isProxySponsored }: ChatSummary): Promise<void> {
    if (isProxySponsored) await this.store.query({ "@type": "joinChat", chat_id: chatId });
  }

  private async readList(list: "main" | "archive", unread: readonly ChatSummary[]): Promise<void> {
    try {
      if (this.ghostMode.suppressReadReceipts)
        await Promise.all(unread.map(({ chatId }) => this.store.readSilently(chatId)));
      else {
        await this.store.query({ "@type": "readChatList", chat_list: ChatListRef.toTd(list) });
        await Promise.all(unread.map((chat) => this.readTopics(chat)));
      }
    } catch (error) {
      for (const { chatId, unreadCount } of unread) this.restore(chatId, { unreadCount });
      throw error;
    }
  }

  private async setMark(chatId: number, isMarked: boolean): Promise<void> {
    await this.store.query({
      "@type": "toggleChatIsMarkedAsUnread",
      chat_id: chatId,
      is_marked_as_unread: isMarked,
    });
  }

  private async readAll(chat: ChatSummary): Promise<void> {
    const { chatId, lastMessageId } = chat;
    if (this.ghostMode.suppressReadReceipts) return this.store.readSilently(chatId);
    let newest = lastMessageId;
    if (newest < 1) {
      const chat = await this.store.query({ "@type": "getChat", chat_id: chatId });
      newest = TDParse.chat(chat)?.lastMessageId ?? 0;
    }
    if (newest < 1) return;
    await this.store.query({
      "@type": "viewMessages",
      chat_id: chatId,
      message_ids: [newest],
      force_read: true,
    });
    await this.readTopics(chat);
  }

  /** Each topic of a forum has a mark of its own, which stays behind that of the forum. */
  private async readTopics({ chatId: chat_id, viewAsTopics }: ChatSummary): Promise<void> {
    if (!viewAsTopics) return;
    let next = { offset_date: 0, offset_message_id: 0, offset_forum_topic_id: 0 };
    do {
      const page = await this.store.query({
        "@type": "getForumTopics",
        chat_id,
        query: "",
        ...next,
        limit: 100,
      });
      for (const { unread_count, last_message } of page.topics)
        if (unread_count > 0 && last_message)
          await this.store.query({
            "@type": "viewMessages",
            chat_id,
            message_ids: [last_message.id],
            source: { "@type": "messageSourceForumTopicHistory" },
            force_read: true,
          });
      next = {
        offset_date: page.next_offset_date,
        offset_message_id: page.next_offset_message_id,
        offset_forum_topic_id: page.next_offset_forum_topic_id,
      };
      if (page.topics.length === 0) break;
    } while (Object.values(next).some(Boolean));
  }

  private async orRestore(work: Promise<void>, chatId: number, old: Parameters<typeof this.restore>[1]) {
    try {
      await work;
    } catch (error) {
      this.restore(chatId, old);
      throw error;
    }
  }

  /** Telegram may have told something newer while the request was under way: that stays. */
  private restore(chatId: number, old: Partial<Pick<ChatSummary, "unreadCount" | "isMarkedAsUnread">>): void {
    const chat = this.store.find(chatId);
    if (old.unreadCount && chat?.unreadCount === 0)
      this.store.change(chatId, { unreadCount: old.unreadCount });
    if (old.isMarkedAsUnread) this.store.change(chatId, { isMarkedAsUnread: true });
  }
}
