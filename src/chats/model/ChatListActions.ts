import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import type { Account } from "../../models/Account.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import { messageIdStep } from "../../tdlib/messageIdStep.ts";
import { viewRequest } from "../../tdlib/reads/viewRequest.ts";
import { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";

/** What the user does to chats of a list. Rows change at once, and back when Telegram refuses. */
export class ChatListActions {
  constructor(
    private readonly account: Pick<Account, "chats" | "td" | "topics">,
    private readonly ghostMode: ReadReceiptPolicy,
  ) {}

  private get store(): ChatStore {
    return this.account.chats;
  }

  async markRead({ chatId }: ChatSummary): Promise<void> {
    const chat = this.store.find(chatId);
    if (!chat || (chat.unreadCount < 1 && !chat.isMarkedAsUnread)) return;
    this.store.change(chatId, { unreadCount: 0, isMarkedAsUnread: false });
    const { unreadCount, isMarkedAsUnread } = chat;
    await Promise.all([
      this.readTopics(chat),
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
    const reading = unread.map((chat) => this.readTopics(chat));
    await Promise.all([...unmarking, ...reading, this.readList(list, unread)]);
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
      if (this.ghostMode.suppressReadReceipts) await Promise.all(unread.map((chat) => this.readAll(chat)));
      else await this.store.query({ "@type": "readChatList", chat_list: ChatListRef.toTd(list) });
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

  private async readAll({ chatId, lastMessage, lastMessageId }: ChatSummary): Promise<void> {
    let newest = lastMessageId;
    if (newest < 1) {
      const chat = await this.store.query({ "@type": "getChat", chat_id: chatId });
      newest = TDParse.chat(chat)?.lastMessageId ?? 0;
    }
    // What the user has just written marks nothing as long as Telegram doesn't have it: only what stands before does.
    if (lastMessage && !ChatMessage.isSent(lastMessage)) newest -= newest % messageIdStep;
    if (this.ghostMode.suppressReadReceipts) return this.account.td.reads.leave(chatId, 0, newest);
    if (newest < 1) return;
    await this.store.query(viewRequest(chatId, [newest]));
  }

  /** Each topic of a forum has a mark of its own, which stays behind that of the forum. */
  private async readTopics({ chatId, viewAsTopics, lastMessageId }: ChatSummary): Promise<void> {
    if (viewAsTopics)
      await this.account.topics.of(chatId).reads.readAll(lastMessageId, this.ghostMode.suppressReadReceipts);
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
