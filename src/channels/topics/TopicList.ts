import type * as td from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { FrameTask } from "../../base/FrameTask.ts";
import { NameQuery } from "../../base/names/NameQuery.ts";
import { reportError } from "../../base/reportError.ts";
import { topicDeleted } from "../../chat/model/outbox/topicDeleted.ts";
import type { ChatStore } from "../../chats/store/ChatStore.ts";
import { watchTexts } from "../../l10n/watchTexts.ts";
import type { People } from "../../people/People.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import { messageIdStep } from "../../tdlib/messageIdStep.ts";
import { viewRequest } from "../../tdlib/reads/viewRequest.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate, TdUpdateOf } from "../../tdlib/TdUpdate.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import type { ForumTopic } from "./ForumTopic.ts";
import { TopicMutes } from "./TopicMutes.ts";
import { TopicSwitches } from "./TopicSwitches.ts";
import { inOrder, topicRow } from "./topicRow.ts";
import { unknownTopic } from "./unknownTopic.ts";

const pageLimit = 100;
/** How long somebody who looks at the list waits for the server before they see what is known. */
const patience = 1500;
/** Several things may happen to a topic at once: it is asked for once. */
const refreshDelay = 500;
/** No topic's id: what was read whatever the topic. */
const everyTopic = 0;

/**
 * The topics of one forum. `load()` asks for them, as often as a view opens; `topics` are those to show, in their
 * order, and a new list object whenever one of them changed. `isLoading`, `hasFailed` and `isComplete` tell what an
 * empty list means. `search(text)` finds by name, `find(id)` gives any topic, the hidden ones too. Views read all
 * this with `useSelector(account.topics.of(chatId), …)`.
 */
export class TopicList extends ChangeNotifier {
  /** The first answer is on its way, and still worth waiting for. */
  isLoading = false;
  /** The last attempt to load was refused. */
  hasFailed = false;
  /** Why. */
  error: unknown;
  /** Every topic of the forum is known. */
  isComplete = false;
  /** The line was down since the topics were asked for: others may have written meanwhile. */
  private isOutdated = false;
  readonly switches: TopicSwitches;
  private readonly mutes: TopicMutes;

  private readonly told = new Map<number, td.forumTopic>();
  /** TDLib told the name of these and nothing else. */
  private readonly onlyNamed = new Set<number>();
  private readonly rows = new Map<number, ForumTopic>();
  private marks: ReadonlyMap<number, number> | undefined;
  private readonly deleted = new Set<number>();
  private shown: readonly ForumTopic[] = emptyList;
  /** Pinned topics as Telegram gave them; one that was pinned since stands before them. */
  private pinned: readonly number[] = [];
  /** The unread messages that came since the topic was last asked for, so that deleted ones are noticed. */
  private readonly arrived = new Map<number, number>();
  /** For each answer on its way. */
  private readonly awaited = new Set<td.message[]>();
  private readonly refreshing = new Map<number, ReturnType<typeof setTimeout>>();
  private readonly publishing = new FrameTask(() => this.publish());
  private readonly connections = new DisposableStore();
  private loading: Promise<void> | undefined;

  constructor(
    readonly chatId: number,
    private readonly td: TdAccount,
    private readonly people: People,
    private readonly chats: ChatStore,
    private readonly unwanted: UnwantedMessages,
    private readonly onDeleted: (topicId: number) => void,
  ) {
    super();
    this.switches = new TopicSwitches(
      chatId,
      td,
      (topicId) => this.renew(topicId),
      () => chats.find(chatId)?.isMuted,
    );
    this.mutes = new TopicMutes(td, (topicId) => this.renew(topicId));
    const renew = () => this.renewRows();
    this.connections.add(watchTexts(renew));
    this.connections.add(unwanted.addListener(renew));
    this.connections.add(
      people.changes.listen(({ id, what }) => {
        if (id === chatId && what === "group" && this.isOver) this.close();
        if (what !== "look") return;
        for (const [topicId, { lastMessage }] of this.rows)
          if (lastMessage?.senderId === id) this.renew(topicId);
      }),
    );
    let isMuted = this.isChatMuted;
    this.connections.add(
      chats.addListener(() => {
        if (isMuted === this.isChatMuted) return;
        isMuted = this.isChatMuted;
        renew();
      }),
    );
  }

  get topics(): readonly ForumTopic[] {
    return this.shown;
  }

  find(topicId: number): ForumTopic | undefined {
    return this.rows.get(topicId);
  }

  /** How far the user has read each topic: another map whenever that changes. */
  get readMarks(): ReadonlyMap<number, number> {
    this.marks ??= new Map([...this.rows.values()].map((topic) => [topic.id, topic.lastReadInboxMessageId]));
    return this.marks;
  }

  /** False also when nobody knows. */
  wasDeleted(topicId: number): boolean {
    return this.deleted.has(topicId);
  }

  /** Topics in which something is unread, hidden ones too. */
  get unread(): readonly ForumTopic[] {
    return [...this.rows.values()].filter(({ unreadCount }) => unreadCount > 0);
  }

  /** How much is unread in all topics together. */
  private get unreadCount(): number {
    return [...this.rows.values()].reduce((sum, { unreadCount }) => sum + unreadCount, 0);
  }

  /** Up to this message everything is read, whatever its topic; 0 when that isn't known. */
  get wholeReadTo(): number {
    if (!this.isComplete || this.isOutdated) return 0;
    const { unread } = this;
    if (unread.length === 0)
      return Math.max(0, ...[...this.told.values()].map(({ last_message }) => last_message?.id ?? 0));
    return Math.min(...unread.map(({ lastReadInboxMessageId }) => lastReadInboxMessageId));
  }

  search(text: string): readonly ForumTopic[] {
    const query = new NameQuery(text);
    return query.find(this.topics, ({ name }) => query.likeness(name));
  }

  /** Resolves when all topics are here, or when Telegram refused. Without a network that may be never. */
  load(): Promise<void> {
    this.loading ??= this.loadAll().finally(() => {
      this.loading = undefined;
    });
    return this.loading;
  }

  /** Resolves when those that somebody wrote in last are here, or take too long: a forum may have thousands. */
  async whenBegun(): Promise<void> {
    if (!this.isLoading) return;
    await new Promise<void>((resolve) => {
      const following = this.addListener(() => {
        if (this.isLoading) return;
        following.dispose();
        resolve();
      });
    });
  }

  /** Resolves when the topics are as Telegram has them, or can't be had. After a break they are told later than messages. */
  async whenRenewed(): Promise<void> {
    while (this.loading) await this.loading;
    if (this.isOutdated) await this.load();
  }

  /** The line is there again. */
  outdate(): void {
    this.isOutdated = this.isComplete;
  }

  /** Resolves when all of the topic is known; false when Telegram refuses. Without a network that may be never. */
  async whenKnown(topicId: number): Promise<boolean> {
    if (!this.isKnown(topicId)) await this.request(topicId);
    return this.isKnown(topicId);
  }

  private isKnown(topicId: number): boolean {
    return this.told.has(topicId) && !this.onlyNamed.has(topicId);
  }

  /** The user wrote something for the topic; Telegram is told by who has the text. */
  keepDraft(topicId: number, draft_message: td.draftMessage | undefined): void {
    const topic = this.told.get(topicId);
    if (topic) this.put({ ...topic, draft_message });
  }

  private ask(topicId: number): Promise<td.forumTopic> {
    return this.td.query({ "@type": "getForumTopic", chat_id: this.chatId, forum_topic_id: topicId });
  }

  private async request(topicId: number): Promise<void> {
    clearTimeout(this.refreshing.get(topicId));
    this.refreshing.delete(topicId);
    try {
      const answered = untilAnswered(
        () => this.ask(topicId),
        () => !this.isDisposed,
      );
      const [topic, news] = await this.withNews(answered);
      this.askForBeginnings([topic]);
      this.take(topic, news);
    } catch (error) {
      // That it was deleted TDLib doesn't tell by itself.
      const isGone = error instanceof TdError && (error.code === 404 || /not a forum$/.test(error.message));
      if (isGone) this.lose(topicId);
    }
  }

  private lose(topicId: number): void {
    this.deleted.add(topicId);
    this.forget(topicId);
    this.td.reads.forget(this.chatId, topicId);
    this.publishing.schedule();
    this.onDeleted(topicId);
  }

  /** The group is no forum any more: what was written in its topics stands among all its messages. */
  private get isOver(): boolean {
    const group = this.people.group(this.chatId);
    return group?.["@type"] === "supergroup" && !group.is_forum;
  }

  private close(): void {
    // It may become one again.
    this.outdate();
    for (const topicId of [...this.told.keys()]) this.lose(topicId);
  }

  /** The answer, and the messages that came meanwhile: Telegram may not have counted them yet. */
  private async withNews<T>(answer: Promise<T>): Promise<[T, readonly td.message[]]> {
    const news: td.message[] = [];
    this.awaited.add(news);
    return [await answer.finally(() => this.awaited.delete(news)), news];
  }

  /**
   * The user has read the topic to this message, so many unread ones, of which some are known. Shows at once; Telegram is
   * told by who marks the message.
   */
  markRead(topicId: number, messageId: number, count: number, ids: readonly number[] = []): void {
    const { reads } = this.td;
    if (messageId <= (reads.find(this.chatId, topicId)?.to ?? 0)) return;
    const topic = this.told.get(topicId);
    // Without a line nobody knows how much is unread there.
    const seen = topic && this.isKnown(topicId) ? Math.min(count, topic.unread_count) : ids.length;
    reads.readTopic(this.chatId, topicId, messageId, seen, ids);
    // What comes next is counted from here, also before TDLib has marked the others.
    if (topic)
      this.put({
        ...topic,
        last_read_inbox_message_id: messageId,
        unread_count: Math.max(0, topic.unread_count - seen),
      });
    // The forum's count follows its topics once all are here as Telegram has them. Without a network that may be never.
    if (seen > 0 && (this.loading || this.isOutdated || !this.isComplete))
      this.leaveUnread(Math.max(0, this.forumCount - seen));
  }

  /** The user has done with everything up to this message, whatever its topic. */
  readAll(to: number, isSecret: boolean): void {
    this.td.reads.readTopic(this.chatId, everyTopic, to, 0);
    this.td.reads.keep(this.chatId, everyTopic, isSecret);
    // If the line or the program ends before, the next list does it.
    if (this.isComplete && !this.isOutdated) this.readEvery().catch(() => {});
    else void this.load();
  }

  /** Each topic has a mark of its own, which stays behind that of the forum. */
  private async readEvery(): Promise<void> {
    const { td, chatId } = this;
    const whole = td.reads.find(chatId, everyTopic);
    if (!whole) return;
    const { to, isSecret } = whole;
    const isUntold = (topicId: number) => !isSecret && td.reads.find(chatId, topicId)?.isSecret;
    const unread = [...this.rows.values()].filter(({ id, unreadCount }) => unreadCount > 0 || isUntold(id));
    const wholeTo = ({ lastMessage }: ForumTopic) =>
      lastMessage && lastMessage.id <= to ? lastMessage.id : 0;
    for (const topic of unread) this.markRead(topic.id, wholeTo(topic), Infinity);
    if (!isSecret) await td.whenUpToDate();
    for (const topic of unread) {
      const last = wholeTo(topic);
      const ids = last && !isSecret ? [last] : await this.unreadUpTo(to, topic);
      if (ids.length === 0) continue;
      if (!isSecret) await td.ask(viewRequest(chatId, ids.slice(-1), topic.id));
      // Others may delete some of these.
      else if (last) td.reads.readTopic(chatId, topic.id, last, 0, ids);
      else this.markRead(topic.id, ids.at(-1)!, ids.length, ids);
      td.reads.keep(chatId, topic.id, isSecret);
    }
    td.reads.forget(chatId, everyTopic);
  }

  /** The newest messages that were unread in a topic, and not newer than this one. */
  private async unreadUpTo(messageId: number, topic: ForumTopic): Promise<number[]> {
    const page = await this.td.ask({
      "@type": "getForumTopicHistory",
      chat_id: this.chatId,
      forum_topic_id: topic.id,
      from_message_id: Math.floor(messageId / messageIdStep + 1) * messageIdStep,
      offset: 0,
      limit: pageLimit,
    });
    const ids =
      page?.messages.flatMap((message) => (message && !message.is_outgoing ? message.id : [])) ?? [];
    return ids.filter((id) => id > topic.lastReadInboxMessageId && id <= messageId).reverse();
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  setMuted(topicId: number, isMuted: boolean): Promise<void> {
    return this.switches.of("topicMuted", topicId).choose({ isMuted });
  }

  setPinned(topicId: number, isPinned: boolean): Promise<void> {
    return this.switches.of("topicPinned", topicId).choose({ isPinned });
  }

  /** For `ForumTopics`, which hands on what concerns this forum. */
  handle(update: TdUpdate): void {
    handle(this.handlers, update);
  }

  override dispose(): void {
    for (const timer of this.refreshing.values()) clearTimeout(timer);
    this.mutes.dispose();
    this.publishing.dispose();
    this.connections.dispose();
    super.dispose();
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateForumTopicInfo: ({ info }) => {
      const known = this.told.get(info.forum_topic_id);
      if (!known) this.onlyNamed.add(info.forum_topic_id);
      this.put({ ...(known ?? unknownTopic), info });
      if (!known && this.isComplete) this.refresh(info.forum_topic_id);
    },
    updateForumTopic: ({ "@type": _, chat_id: __, forum_topic_id: id, ...news }) => {
      const known = this.told.get(id);
      if (!known) return;
      this.mutes.take(id, news.notification_settings);
      const isRead = news.last_read_inbox_message_id >= (known.last_message?.id ?? 0);
      const hasRead = news.last_read_inbox_message_id > known.last_read_inbox_message_id;
      // An older answer may still be on its way.
      if (hasRead && isRead)
        this.td.reads.readTopic(this.chatId, id, news.last_read_inbox_message_id, known.unread_count);
      if (news.is_pinned !== known.is_pinned)
        this.pinned = [...(news.is_pinned ? [id] : []), ...this.pinned.filter((other) => other !== id)];
      // A draft that was deleted isn't named any more.
      this.put({
        ...known,
        draft_message: undefined,
        ...news,
        last_read_inbox_message_id: Math.max(
          news.last_read_inbox_message_id,
          known.last_read_inbox_message_id,
        ),
        unread_count: isRead ? 0 : known.unread_count,
      });
      if (!hasRead) return;
      // How much is left of the forum only all topics together tell.
      if (!this.isComplete) void this.load();
      else if (!isRead) this.refresh(id);
    },
    updateNewMessage: ({ message }) => {
      if (!message.scheduling_state) this.takeMessage(message);
    },
    // Any topic may have had some. An answer that is under way may be older.
    zelkMessagesSkipped: () => {
      if (this.isComplete || this.loading) void Promise.resolve(this.loading).then(() => this.load());
    },
    updateChatReadInbox: () => this.publishing.schedule(),
    updateMessageSendSucceeded: (update) => this.takeSent(update),
    updateMessageSendFailed: (update) => {
      this.takeSent(update);
      // Nobody else tells of it when the user wrote last there.
      const topicId = forumTopicId(update.message.topic_id);
      if (topicId !== undefined && update.error.message === topicDeleted) this.refresh(topicId);
    },
    updateMessageContent: ({ message_id, new_content: content }) => {
      for (const topic of this.told.values())
        if (topic.last_message?.id === message_id)
          this.put({ ...topic, last_message: { ...topic.last_message, content } });
    },
    updateDeleteMessages: ({ message_ids, is_permanent, from_cache }) => {
      if (from_cache || !is_permanent) return;
      const deleted = new Set(message_ids);
      for (const [id, { last_message }] of this.told)
        if (last_message && deleted.has(last_message.id)) this.refresh(id);
      for (const news of this.awaited)
        news.splice(0, news.length, ...news.filter(({ id }) => !deleted.has(id)));
      for (const id of message_ids) {
        const topicId = this.arrived.get(id);
        if (topicId !== undefined) this.refresh(topicId);
        this.arrived.delete(id);
      }
    },
  };

  /** It was sent or failed, and has another id since. */
  private takeSent({
    message,
    old_message_id,
  }: TdUpdateOf<"updateMessageSendFailed" | "updateMessageSendSucceeded">): void {
    const topic = this.topicOf(message);
    // What waits for its date isn't in the topic yet.
    if (!topic?.last_message || message.scheduling_state) return;
    if (topic.last_message.id <= Math.max(message.id, old_message_id))
      this.put({ ...topic, last_message: message });
  }

  private takeMessage(message: td.message): void {
    for (const news of this.awaited) news.push(message);
    this.count(message);
  }

  private count(message: td.message): void {
    const topicId = forumTopicId(message.topic_id);
    if (topicId === undefined) return;
    const topic = this.told.get(topicId);
    if (!topic) {
      if (this.isComplete) this.refresh(topicId);
      return;
    }
    const isUnread = !message.is_outgoing && message.id > topic.last_read_inbox_message_id;
    if (isUnread) this.arrived.set(message.id, topicId);
    // TDLib may tell of older ones that it only now heard of: Telegram has counted them.
    if (message.id <= (topic.last_message?.id ?? 0)) return;
    this.put({ ...topic, last_message: message, unread_count: topic.unread_count + (isUnread ? 1 : 0) });
  }

  private topicOf(message: td.message): td.forumTopic | undefined {
    return this.told.get(forumTopicId(message.topic_id) ?? 0);
  }

  private async loadAll(): Promise<void> {
    const wasOutdated = this.isOutdated;
    this.isLoading = !this.isComplete;
    this.isOutdated = false;
    this.hasFailed = false;
    this.notifyListeners();
    const impatience = setTimeout(() => this.stopWaiting(), patience);
    try {
      await this.loadPages();
    } catch (error) {
      this.hasFailed = true;
      this.error = error;
      this.isOutdated ||= wasOutdated;
    } finally {
      clearTimeout(impatience);
      this.stopWaiting();
    }
  }

  private stopWaiting(): void {
    this.isLoading = false;
    this.publish();
  }

  private async loadPages(): Promise<void> {
    const found = new Set<number>();
    const pinned: number[] = [];
    // An earlier run knew some more.
    const onceRead = this.td.reads.kept.filter(({ chatId }) => chatId === this.chatId);
    const known = new Set([...this.told.keys(), ...onceRead.flatMap(({ topicId }) => topicId || [])]);
    let next = { offset_date: 0, offset_message_id: 0, offset_forum_topic_id: 0 };
    for (;;) {
      const answer = this.td.query({
        "@type": "getForumTopics",
        chat_id: this.chatId,
        query: "",
        ...next,
        limit: pageLimit,
      });
      const [page, news] = await this.withNews(answer);
      const added = page.topics.filter(({ info }) => !found.has(info.forum_topic_id));
      this.askForBeginnings(added);
      for (const topic of added) {
        found.add(topic.info.forum_topic_id);
        if (topic.is_pinned) pinned.push(topic.info.forum_topic_id);
        this.take(topic, news);
      }
      this.pinned = [...pinned, ...this.pinned.filter((id) => !found.has(id))];
      this.isLoading = false;
      this.publish();
      next = {
        offset_date: page.next_offset_date,
        offset_message_id: page.next_offset_message_id,
        offset_forum_topic_id: page.next_offset_forum_topic_id,
      };
      if (added.length === 0 || !Object.values(next).some(Boolean)) break;
    }
    this.isComplete = true;
    this.readEvery().catch(() => {});
    // Those that came meanwhile stay. The others were probably deleted since they were first told.
    for (const id of known) {
      if (found.has(id)) continue;
      this.forget(id);
      void this.request(id);
    }
  }

  /** TDLib tells what another device read of a topic only if it has the first message, whose id is the topic's. */
  private askForBeginnings(topics: readonly td.forumTopic[]): void {
    const ids = topics.map(({ info }) => info.forum_topic_id).filter((id) => !this.isKnown(id));
    const message_ids = ids.map((id) => id * messageIdStep);
    if (ids.length > 0) void this.td.ask({ "@type": "getMessages", chat_id: this.chatId, message_ids });
  }

  private forget(topicId: number): void {
    this.told.delete(topicId);
    this.rows.delete(topicId);
    this.marks = undefined;
  }

  /** Later than `delay` nobody else asks. */
  private refresh(topicId: number): void {
    if (this.refreshing.has(topicId)) return;
    this.refreshing.set(
      topicId,
      setTimeout(() => void this.request(topicId), refreshDelay),
    );
  }

  /** A topic as Telegram answers it, and what came since it was asked. */
  private take(topic: td.forumTopic, news: readonly td.message[]): void {
    const id = topic.info.forum_topic_id;
    const known = this.told.get(id);
    this.onlyNamed.delete(id);
    this.deleted.delete(id);
    this.mutes.take(id, topic.notification_settings);
    for (const [messageId, topicId] of this.arrived)
      if (topicId === id && messageId <= topic.last_read_inbox_message_id) this.arrived.delete(messageId);
    if (known && !known.is_pinned && topic.is_pinned && !this.pinned.includes(id))
      this.pinned = [id, ...this.pinned];
    this.put(topic);
    for (const message of news) if (forumTopicId(message.topic_id) === id) this.count(message);
  }

  private put(topic: td.forumTopic): void {
    this.told.set(topic.info.forum_topic_id, topic);
    this.renew(topic.info.forum_topic_id);
  }

  private renew(topicId: number): void {
    const topic = this.told.get(topicId);
    if (!topic) return;
    const row = topicRow(topic, {
      chatId: this.chatId,
      isPinned: this.switches.of("topicPinned", topicId).value.isPinned ?? topic.is_pinned,
      isMuted: ({ use_default_mute_for }) =>
        this.switches.of("topicMuted", topicId).value.isMuted ??
        (use_default_mute_for ? this.isChatMuted : this.mutes.isMuted(topicId)),
      people: this.people,
      unwanted: this.unwanted,
    });
    this.rows.set(topicId, row);
    if (this.marks?.get(topicId) !== row.lastReadInboxMessageId) this.marks = undefined;
    this.publishing.schedule();
  }

  private renewRows(): void {
    for (const id of this.told.keys()) this.renew(id);
  }

  private publish(): void {
    if (this.isDisposed) return;
    this.publishing.dispose();
    this.shown = inOrder(this.rows.values(), this.pinned);
    this.notifyListeners();
    // For the forum Telegram goes on counting what was read in its topics, and it may count what comes before it tells it.
    const isAnswered = !(this.isOutdated && this.hasFailed);
    if (this.isComplete && isAnswered && !this.isOver && this.unreadCount !== this.forumCount)
      void this.readForum().catch(reportError);
  }

  private async readForum(): Promise<void> {
    await this.whenRenewed();
    if (!this.isOutdated) this.leaveUnread(this.unreadCount);
  }

  private leaveUnread(count: number): void {
    const newestId = this.chats.find(this.chatId)?.lastMessageId;
    this.td.reads.leave(this.chatId, count, count === 0 ? newestId : undefined);
  }

  /** How much the list of chats has unread of the forum. */
  private get forumCount(): number {
    return this.chats.find(this.chatId)?.unreadCount ?? 0;
  }

  private get isChatMuted(): boolean {
    return this.chats.find(this.chatId)?.isMuted ?? false;
  }
}
