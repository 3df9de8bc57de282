import type { Chat } from "../../../../protocol/generated/td.ts";
import type { TopicList } from "../../../channels/topics/TopicList.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Marks the chat read, and tells the rest of the program before the server answers. */
export class ReadMarker {
  private lastViewedId = 0;
  private isRunning = false;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly services: ChatModelServices,
    private readonly topics: TopicList | undefined,
  ) {}

  /** A new message arrived in view. */
  view(messageId: number): void {
    if (this.services.ghostMode.suppressReadReceipts) return;
    void this.td.ask({
      "@type": "viewMessages",
      chat_id: this.state.chatId,
      message_ids: [messageId],
      ...(this.state.topicId !== undefined && { source: { "@type": "messageSourceForumTopicHistory" } }),
      force_read: true,
    });
  }

  async markLoadedRead(): Promise<void> {
    // A window that ends earlier hides messages that nobody has read.
    if (this.isRunning || this.state.isDisposed || this.state.hasNewerMessages) return;
    this.isRunning = true;
    try {
      if (this.state.topicId === undefined) await this.mark();
      else await this.markTopic(this.state.topicId);
    } finally {
      this.isRunning = false;
    }
  }

  /** The chat's own counts follow when TDLib has marked the messages. */
  private async markTopic(topicId: number): Promise<void> {
    const { state, topics } = this;
    const newestId = state.window.newestSentId;
    const isDue = state.unreadCount > 0 || state.lastReadInboxMessageId < newestId;
    if (newestId === 0 || (!isDue && this.lastViewedId === newestId)) return;
    state.lastReadInboxMessageId = Math.max(state.lastReadInboxMessageId, newestId);
    state.unreadCount = 0;
    state.notifySoon();
    this.lastViewedId = newestId;
    topics?.markRead(topicId, newestId);
    // TDLib marks nothing in a topic that it wasn't asked for before.
    void topics?.whenKnown(topicId).then(() => this.view(newestId));
  }

  private async mark(): Promise<void> {
    const { state } = this;
    const { unreadCount, isMarkedAsUnread } = state;
    const isUnread = unreadCount > 0 || isMarkedAsUnread;
    let newestId = state.window.newestSentId;
    let chat: Chat | undefined;
    if (isUnread || newestId === 0) {
      chat = await this.td.ask({ "@type": "getChat", chat_id: state.chatId });
      newestId = Math.max(newestId, chat?.last_message?.id ?? 0);
    }
    const isViewDue =
      newestId > 0 &&
      (unreadCount > 0 || state.lastReadInboxMessageId < newestId || this.lastViewedId !== newestId);
    if (!isViewDue && !isMarkedAsUnread) return;

    state.isMarkedAsUnread = false;
    state.lastReadInboxMessageId = Math.max(state.lastReadInboxMessageId, newestId);
    state.unreadCount = 0;
    state.notifySoon();
    // The caller may stand in the middle of an update's delivery, when no other one may be sent.
    await Promise.resolve();
    const chat_id = state.chatId;
    if (isMarkedAsUnread) {
      void this.td.ask({ "@type": "toggleChatIsMarkedAsUnread", chat_id, is_marked_as_unread: false });
      this.td.emitLocalUpdate({ "@type": "updateChatIsMarkedAsUnread", chat_id, is_marked_as_unread: false });
    }
    if (this.services.ghostMode.suppressReadReceipts && chat && unreadCount > 0) {
      this.readSilently(chat, newestId);
      return;
    }
    if (isViewDue) {
      this.lastViewedId = newestId;
      this.view(newestId);
      const read = { last_read_inbox_message_id: newestId, unread_count: 0 };
      this.td.emitLocalUpdate({ "@type": "updateChatReadInbox", chat_id, ...read });
    }
    // Muted chats don't count.
    if (chat && isUnread && !state.isMuted) this.lowerCounts(chat, unreadCount);
  }

  private readSilently({ id, unread_count, positions }: Chat, message_id: number): void {
    this.td.emitLocalUpdate({
      "@type": "zelkReadSilently",
      chat_id: id,
      message_id,
      unread_count,
      is_muted: this.state.isMuted,
      chat_lists: positions.flatMap(({ list, order }) => (order === "0" ? [] : list)),
    });
  }

  private lowerCounts({ positions }: Chat, unreadCount: number): void {
    for (const { list, order } of positions) {
      if (order === "0") continue;
      this.td.emitLocalUpdate({
        "@type": "zelkUnreadDelta",
        chat_list: list,
        chat_id: this.state.chatId,
        chat_delta: -1,
        message_delta: 0 - unreadCount,
      });
    }
  }
}
