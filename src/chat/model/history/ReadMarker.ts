import type { Chat } from "../../../../protocol/generated/td.ts";
import type { ForumTopics } from "../../../channels/topics/ForumTopics.ts";
import type { TopicList } from "../../../channels/topics/TopicList.ts";
import type { ChatStore } from "../../../chats/store/ChatStore.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { viewRequest } from "../../../tdlib/reads/viewRequest.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Telegram and the rest of the program hear at most so often how far the user has read. */
const pause = 150;
const mostPerRequest = 100;
/** Whoever scrolls on doesn't rest so long. */
const restMs = 400;
/** TDLib asks for news of so many messages in a chat: those that were viewed last. */
const mostFollowed = 25;

/** What was read at one moment. It stays the same when they read on. */
export interface ReadSoFar {
  readonly upTo: number;
  /** What comes after that may have been read in its topic. */
  readonly inTopic: (message: ChatMessage) => boolean;
}

/** Knows how far the user has read, and tells the rest of the program before the server answers. */
export class ReadMarker {
  /** All that was on screen: a topic may count as read only once more of its forum is loaded. */
  private readonly seen = new Set<number>();
  /** What was read before it came into view. */
  private readonly readBefore = new Set<number>();
  /** What was viewed, the last of it at the end. */
  private readonly viewed = new Set<number>();
  private inView = "";
  private resting: ReturnType<typeof setTimeout> | undefined;
  /** Seen since Telegram was last told. */
  private readonly untold = new Set<number>();
  private lastToldId = 0;
  /** How far topics were read since then, by their ids. */
  private readonly topicsRead = new Map<number, number>();
  /** Telegram's own mark of the chat: its count has what came after that. */
  private countedFrom = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private telling: Promise<void> = Promise.resolve();
  /** The chat was opened in ghost mode, which may be switched off before it has loaded. */
  private readonly cameInSecret: boolean;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly chats: ChatStore,
    private readonly services: ChatModelServices,
    private readonly forums: ForumTopics,
  ) {
    this.cameInSecret = services.ghostMode.suppressReadReceipts;
  }

  /** What the chat itself says, be it a topic's forum. */
  begin({ last_read_inbox_message_id, unread_count, last_message }: Chat): void {
    if (!this.cameInSecret) this.confess();
    if (this.state.topicId !== undefined) {
      this.countedFrom = last_read_inbox_message_id;
      return;
    }
    // With nothing unread all of it was read, though the mark may lie far back: behind what the user wrote.
    const newestId = unread_count === 0 ? (last_message?.id ?? 0) : 0;
    this.receive(Math.max(last_read_inbox_message_id, newestId), unread_count);
  }

  /** What was read in ghost mode Telegram hears when its reader comes back without. */
  private confess(topicId = this.state.topicId): boolean {
    const read = this.td.reads.find(this.state.chatId, topicId);
    if (!read?.isSecret || read.to === read.from || this.services.ghostMode.suppressReadReceipts)
      return false;
    void this.td.reads.tell(read);
    return true;
  }

  /** The topics of a forum are known. */
  beginTopics(): void {
    if (!this.cameInSecret && !this.state.isDisposed) this.confessTopics();
  }

  private confessTopics(): void {
    if (!this.isWholeForum) return;
    const { all, reads } = this.forums.of(this.state.chatId);
    const confessed = all.filter(({ id }) => this.confess(id));
    if (confessed.length > 0 && reads.wholeReadTo > this.countedFrom) this.view([reads.wholeReadTo], false);
  }

  /** The chat is read up to the first message that was never on screen. */
  see(ids: readonly number[]): void {
    const { state } = this;
    const { lastReadInboxMessageId: lastRead } = state;
    if (ids.length === 0 || state.isDisposed) return;
    const sent = this.sentOf(ids);
    for (const id of sent) {
      if (id <= lastRead && !this.seen.has(id)) this.readBefore.add(id);
      this.seen.add(id);
      if (id > lastRead || this.isWholeForum) this.untold.add(id);
    }
    // Often only something else has changed, as when somebody types.
    const inView = String(sent);
    if (this.inView !== inView) {
      this.inView = inView;
      clearTimeout(this.resting);
      this.resting = setTimeout(() => void this.td.whenOnline().then(() => this.lookAgain(sent)), restMs);
    }
    if (this.isWholeForum) this.readTopics(ids);
    if (state.isMarkedAsUnread) this.tellSoon();
    if (state.unreadCount > 0 && state.startsAfter(lastRead)) return;
    const { readTo, count, isWhole } = this.seenAfter(lastRead);
    if (readTo === lastRead) return;
    this.move(readTo, isWhole && !state.hasNewerMessages ? Infinity : count);
    this.tellSoon();
  }

  /** Others may have reacted to it, or named the user there: TDLib asks for news only of what is viewed. */
  private lookAgain(ids: readonly number[]): void {
    const { chatId, topicId, lastReadInboxMessageId: lastRead, isDisposed, isFeed } = this.state;
    // Without a line they may have gone on.
    if (isDisposed || this.inView !== String(ids)) return;
    const hasSecrets = this.td.reads.all.some(
      (read) =>
        read.isSecret &&
        read.to > read.from &&
        read.chatId === chatId &&
        read.topicId === (topicId ?? read.topicId),
    );
    // TDLib takes whatever lies before these as read, also what ghost mode keeps, and unmarks the chat.
    if (hasSecrets || this.services.ghostMode.suppressReadReceipts) return;
    if (this.chats.find(chatId)?.isMarkedAsUnread) return;
    // What was seen in secret meanwhile is in neither. A feed gives more than is in view: once is enough there.
    const isDue = (id: number) => (this.viewed.has(id) ? !isFeed : this.readBefore.has(id));
    const read = ids.filter((id) => id <= lastRead && isDue(id)).sort((a, b) => a - b);
    const followed = [...this.viewed].slice(-mostFollowed);
    const isFollowed = read.slice(-mostFollowed).every((id) => followed.includes(id));
    if (isFollowed && read.every((id) => this.viewed.has(id))) return;
    this.follow(read);
    void this.td.ask(viewRequest(chatId, read, topicId));
  }

  private follow(ids: readonly number[]): void {
    for (const id of ids) this.viewed.delete(id);
    for (const id of ids) this.viewed.add(id);
  }

  /** Ids that Telegram knows. TDLib refuses all of them for one that a bubble had before it was sent. */
  private sentOf(ids: readonly number[]): readonly number[] {
    const messages = ids.flatMap((id) => this.state.window.get(id) ?? []);
    return messages.filter(ChatMessage.isSent).map(({ id }) => id);
  }

  /** In a forum each topic has a mark of its own, and what is read there needn't be read here once more. */
  private readTopics(ids: readonly number[]): void {
    const { window } = this.state;
    for (const id of new Set(ids.map((seen) => window.get(seen)?.topicId))) {
      const topic = id === undefined ? undefined : this.topics?.find(id);
      if (!topic?.unreadCount) continue;
      const { lastReadInboxMessageId: lastRead, unreadCount } = topic;
      const { readTo, count, isWhole } = this.seenAfter(lastRead, topic.id);
      const { length: loaded } = this.othersBetween(lastRead, Infinity, topic.id);
      // Unread messages may lie before the window.
      if (readTo === lastRead || (this.state.startsAfter(lastRead) && loaded < unreadCount)) continue;
      this.readTopic(topic.id, readTo, isWhole && !this.state.hasNewerMessages ? Infinity : count);
    }
  }

  private readTopic(topicId: number, readTo: number, count: number): void {
    this.topics!.reads.read(topicId, readTo, count, this.othersBetween(this.countedFrom, readTo, topicId));
    this.topicsRead.set(topicId, readTo);
    this.tellSoon();
  }

  /** How far everything was seen that follows a message, in its topic or in the chat, and how much of it others wrote. */
  private seenAfter(lastRead: number, topicId?: number) {
    const { window } = this.state;
    let readTo = lastRead;
    let count = 0;
    for (const message of window.after(lastRead)) {
      if (window.isAhead(message)) break;
      if (!ChatMessage.isSent(message) || (topicId !== undefined && message.topicId !== topicId)) continue;
      const { id } = message;
      const isCounted = this.isCounted(message);
      if (isCounted && window.isVisible(id) && !this.seen.has(id)) return { readTo, count, isWhole: false };
      if (isCounted) count += 1;
      readTo = id;
    }
    return { readTo, count, isWhole: true };
  }

  get readSoFar(): ReadSoFar {
    const marks = this.isWholeForum ? this.topics?.readMarks : undefined;
    return {
      upTo: this.state.lastReadInboxMessageId,
      inTopic: ({ id, topicId = 0 }) => id <= (marks?.get(topicId) ?? 0),
    };
  }

  /** Somebody else wrote it, and it wasn't read in its topic. */
  private isCounted({ id, isOutgoing, topicId }: ChatMessage): boolean {
    if (isOutgoing) return false;
    const topic = this.isWholeForum && topicId !== undefined ? this.topics?.find(topicId) : undefined;
    return !topic || id > topic.lastReadInboxMessageId;
  }

  private get isWholeForum(): boolean {
    return this.state.isForum && this.state.topicId === undefined;
  }

  private get topics(): TopicList | undefined {
    const { chatId, topicId, isForum } = this.state;
    return isForum || topicId !== undefined ? this.forums.of(chatId) : undefined;
  }

  /** Everything counts as read, whatever was on screen. */
  async markLoadedRead(): Promise<void> {
    const { state } = this;
    // A window that ends earlier hides messages that nobody has read.
    if (state.isDisposed || state.hasNewerMessages) return;
    this.confess();
    this.confessTopics();
    let newestId = state.window.newestSentId;
    if (newestId === 0 && state.topicId === undefined)
      newestId = (await this.askChat())?.last_message?.id ?? 0;
    const isDue = state.unreadCount > 0 || state.isMarkedAsUnread || newestId > this.lastToldId;
    if (!isDue || newestId === 0) return;
    if (this.isWholeForum) {
      this.see(state.allMessages.map(({ id }) => id));
      this.topics!.reads.readAll(newestId, this.services.ghostMode.suppressReadReceipts);
    }
    this.move(Math.max(newestId, state.lastReadInboxMessageId), Infinity);
    await this.tell();
  }

  /**
   * TDLib counts from where it was last told that the user is. It tells the count some time after the messages, and after
   * a break once for all of them: what came meanwhile is no less unread for that.
   */
  receive(lastReadId: number, unreadCount: number): void {
    const { state } = this;
    this.countedFrom = Math.max(this.countedFrom, lastReadId);
    state.lastReadInboxMessageId = Math.max(this.countedFrom, state.lastReadInboxMessageId);
    const seen = this.othersBetween(this.countedFrom, state.lastReadInboxMessageId);
    state.unreadCount = Math.max(0, unreadCount - seen.length);
  }

  /** What others wrote after one message and up to another, in the chat or in a topic, as far as it is loaded. */
  private othersBetween(readTo: number, lastId: number, topicId?: number): number[] {
    const ids: number[] = [];
    for (const message of this.state.window.after(readTo)) {
      if (message.id > lastId) break;
      if (this.isCounted(message) && (topicId === undefined || message.topicId === topicId))
        ids.push(message.id);
    }
    return ids;
  }

  close(): void {
    clearTimeout(this.resting);
    if (this.timer !== undefined) void this.tell();
  }

  /** So many unread messages were read. */
  private move(lastReadId: number, count: number): void {
    const { state, topics } = this;
    const others = this.othersBetween(state.lastReadInboxMessageId, lastReadId);
    state.lastReadInboxMessageId = lastReadId;
    state.unreadCount = Math.max(0, state.unreadCount - count);
    // The list counts by itself: it hears of new messages earlier.
    if (state.topicId !== undefined) topics?.reads.read(state.topicId, lastReadId, count, others);
    state.notifySoon();
  }

  private tellSoon(): void {
    this.timer ??= setTimeout(() => void this.tell(), pause);
  }

  /** One after the other: what the second one lowers depends on the first. */
  private tell(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.telling = this.telling.then(() =>
      this.state.topicId === undefined ? this.tellChat() : this.tellTopic(),
    );
    return this.telling;
  }

  private tellTopic(): void {
    const ids = this.takeSeen();
    const { topicId } = this.state;
    const topics = this.topics!;
    const { suppressReadReceipts: isSecret } = this.services.ghostMode;
    // TDLib marks nothing in a topic that it wasn't asked for before. Without a network that may never be.
    void topics.whenKnown(topicId!).then(async () => {
      this.view(ids, isSecret, topicId);
      // The forum's own mark doesn't move with those of its topics. After a break they are told later than messages.
      await topics.whenRenewed();
      if (topics.reads.wholeReadTo > this.countedFrom) this.view([topics.reads.wholeReadTo], isSecret);
      this.countedFrom = Math.max(this.countedFrom, topics.reads.wholeReadTo);
    });
  }

  private async tellChat(): Promise<void> {
    const { state } = this;
    const { chatId: chat_id, isMarkedAsUnread } = state;
    const { suppressReadReceipts: isSecret } = this.services.ghostMode;
    for (const [topicId, id] of this.topicsRead) this.view([id], isSecret, topicId);
    this.topicsRead.clear();
    this.confessTopics();
    // Topics that nobody knows yet are read up to there as well.
    if (this.isWholeForum && !this.topics!.isComplete)
      this.topics!.reads.readAll(state.lastReadInboxMessageId, isSecret);
    // TDLib counts a message in an open chat only after a moment. Whoever has seen it by then never finds it counted.
    const isCounted = this.chats.find(chat_id)?.unreadCount !== 0;
    const chat = isSecret || isMarkedAsUnread || isCounted ? await this.askChat() : undefined;
    const { lastReadInboxMessageId: last_read_inbox_message_id, unreadCount: unread_count } = state;
    if (isMarkedAsUnread) {
      state.isMarkedAsUnread = false;
      state.notifySoon();
      void this.td.ask({ "@type": "toggleChatIsMarkedAsUnread", chat_id, is_marked_as_unread: false });
      this.td.emitLocalUpdate({ "@type": "updateChatIsMarkedAsUnread", chat_id, is_marked_as_unread: false });
    }
    const ids = this.takeSeen();
    if (isSecret) {
      if (chat && chat.unread_count >= unread_count)
        this.td.reads.leave(chat_id, unread_count, last_read_inbox_message_id);
      return;
    }
    if (ids.length === 0) return;
    this.view(ids, false);
    const read = { chat_id, last_read_inbox_message_id, unread_count };
    this.td.emitLocalUpdate({ "@type": "updateChatReadInbox", ...read });
    // Muted chats don't count.
    if (!chat || state.isMuted) return;
    const message_delta = Math.min(0, unread_count - chat.unread_count);
    const chat_delta = unread_count === 0 && (isMarkedAsUnread || chat.unread_count > 0) ? -1 : 0;
    if (message_delta === 0 && chat_delta === 0) return;
    for (const chat_list of chat.chat_lists)
      this.td.emitLocalUpdate({ "@type": "zelkUnreadDelta", chat_list, chat_id, chat_delta, message_delta });
  }

  private askChat(): Promise<Chat | undefined> {
    return this.td.ask({ "@type": "getChat", chat_id: this.state.chatId });
  }

  /** What was on screen of all that is read, and the last of it. TDLib takes whatever lies before these as read. */
  private takeSeen(): number[] {
    const { lastReadInboxMessageId: lastRead } = this.state;
    const ids = [...this.untold].filter((id) => id <= lastRead);
    for (const id of ids) this.untold.delete(id);
    if (lastRead > this.lastToldId && !ids.includes(lastRead)) ids.push(lastRead);
    this.lastToldId = Math.max(this.lastToldId, lastRead);
    return ids.sort((a, b) => a - b);
  }

  private view(ids: readonly number[], isSecret: boolean, topicId?: number): void {
    const { chatId } = this.state;
    if (topicId !== undefined) this.td.reads.keep(chatId, topicId, isSecret);
    if (isSecret) return;
    this.follow(ids);
    for (let start = 0; start < ids.length; start += mostPerRequest) {
      const request = viewRequest(chatId, ids.slice(start, start + mostPerRequest), topicId);
      void this.td.ask(request);
      // TDLib asks for news of reactions only in an open chat, which it is once there is a line.
      if (!this.td.hasLine)
        void this.td.whenOnline().then(() => this.td.ask({ ...request, force_read: false }));
    }
  }
}
