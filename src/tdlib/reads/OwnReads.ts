import type * as td from "../../../protocol/generated/td.ts";
import { Reader } from "../../base/Reader.ts";
import { sameData } from "../../base/sameData.ts";
import { delay } from "../../base/timing.ts";
import { readStored } from "../../platform/readStored.ts";
import { remember } from "../../platform/remember.ts";
import { chatHistory } from "../chatHistory.ts";
import { messageIdStep } from "../messageIdStep.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdError } from "../TdError.ts";
import type { TdUpdate } from "../TdUpdate.ts";
import { type CountedChat, ListCounts, type ReadChat } from "./ListCounts.ts";
import { viewRequest } from "./viewRequest.ts";

const prefix = "read.";
/** So many of the messages that were read are known one by one; of older ones only how many they are. */
const mostIds = 50;
/** Between the histories of two chats: Telegram refuses whoever asks for hundreds at once. */
const learnMs = 1000;

/** What the user has read of a chat, or of a topic of one. */
export interface OwnRead {
  readonly chatId: number;
  readonly topicId?: number;
  /** Everything up to this message. */
  readonly to: number;
  /** How far Telegram had it read by then. What was read in a forum's topics lies anywhere behind that. */
  readonly from: number;
  /** So much of it Telegram counts as unread. */
  readonly count: number;
  /** The newest of these messages, as far as they are known. */
  readonly ids: readonly number[];
  /** In a topic the others lie up to this message. */
  readonly othersTo?: number;
  /** Telegram must not know. */
  readonly isSecret: boolean;
}

const { number, flag, list, optional } = Reader;
const readOwn = Reader.fields<OwnRead>({
  chatId: number,
  topicId: optional(number),
  to: number,
  from: number,
  count: number,
  ids: list(number),
  othersTo: optional(number),
  isSecret: flag,
});

/** A topic as it was shown before. */
interface ReadTopic {
  readonly chatId: number;
  readonly id: number;
  readonly unreadCount: number;
  readonly lastReadInboxMessageId: number;
}

type Counts = Pick<td.chat, "last_read_inbox_message_id" | "unread_count">;

/** A chat as TDLib tells it. */
interface ToldChat extends Counts, CountedChat {
  /** Up to there nobody knows what was read: TDLib takes all for read in a group that the user is put out of. */
  readonly emptiedTo?: number;
}

/**
 * What the user has read here and Telegram doesn't know: in ghost mode, without a line, or in topics, whose forum it goes
 * on counting. TDLib's counts go through here, so that the program shows what is left of them.
 */
export class OwnReads {
  private loaded: Map<string, OwnRead> | undefined;
  private readonly chats = new Map<number, ToldChat>();
  private readonly lists = new ListCounts();
  private lastLearned = 0;
  private turn = Promise.resolve();

  constructor(private readonly td: TdAccount) {}

  get all(): readonly OwnRead[] {
    return [...this.reads.values()];
  }

  find(chatId: number, topicId?: number): OwnRead | undefined {
    return this.reads.get(keyOf(chatId, topicId));
  }

  /** Those of earlier runs, too. Until there are chats, whoever signs in may be somebody else. */
  private get reads(): Map<string, OwnRead> {
    if (this.loaded) return this.loaded;
    this.loaded = new Map();
    const { preferences } = this.td;
    for (const key of preferences.keys()) {
      const read = key.startsWith(prefix) && readStored(preferences, key, readOwn);
      if (read) this.loaded.set(key, read);
    }
    return this.loaded;
  }

  /** Another session of the same person has moved here. */
  reload(): void {
    this.loaded = undefined;
  }

  /** The user has read a chat up to a message, and Telegram isn't told: so much is left. Without one, here and there. */
  leave(chatId: number, left: number, readTo = 0): void {
    const chat = this.chats.get(chatId);
    if (!chat) return;
    const from = chat.last_read_inbox_message_id;
    const old = this.find(chatId) ?? { chatId, to: from, count: 0, ids: [] };
    const to = Math.max(readTo, old.to);
    const count = Math.max(0, chat.unread_count - left);
    // Who asks whenever the counts change hears nothing once they are right.
    if (count === old.count && (count === 0 || to === old.to)) return;
    this.set({ ...old, to, from, count, isSecret: true });
    for (const update of this.recount(chatId)) this.td.emitLocalUpdate(update);
    if (readTo > 0 && count > old.count) this.learn(chatId, to, count - old.count).catch(() => {});
  }

  /** Once others delete some of what was read, or another device reads on, it matters which messages these were. */
  private async learn(chat_id: number, to: number, count: number): Promise<void> {
    // TDLib asks Telegram for what lies around them, and somebody may mark all their chats as read.
    if (chat_id !== this.lastLearned) {
      this.lastLearned = chat_id;
      const { turn } = this;
      this.turn = turn.then(() => delay(learnMs));
      await turn;
    }
    const messages: td.message[] = [];
    let from_message_id = (Math.floor(to / messageIdStep) + 1) * messageIdStep;
    // TDLib answers with what it has at hand, be it one message, and looks into its database when it is asked for more.
    while (messages.length < Math.min(count, mostIds)) {
      const limit = Math.min(count - messages.length, 100);
      const page = { chat_id, from_message_id, offset: 0, limit, only_local: true };
      const older = await chatHistory(this.td, { "@type": "getChatHistory", ...page });
      if (older.length === 0) break;
      messages.push(...older);
      from_message_id = older.at(-1)!.id;
    }
    const read = this.find(chat_id);
    if (!read) return;
    const { last_read_inbox_message_id: mark } = this.chats.get(chat_id)!;
    const found = messages.flatMap(({ id, is_outgoing }) => (is_outgoing || id <= mark ? [] : id));
    this.set({ ...read, ids: [...new Set([...read.ids, ...found])].sort((a, b) => a - b) });
  }

  /** The user has read on in a topic, so many unread messages. Telegram is told by who marks them. */
  readTopic(chatId: number, topicId: number, to: number, count: number, ids: readonly number[] = []): void {
    const nothing: OwnRead = { chatId, topicId, to: 0, from: 0, count: 0, ids: [], isSecret: false };
    const old = this.find(chatId, topicId) ?? nothing;
    const othersTo = ids.length < count ? lastUnknown(ids, to) : old.othersTo;
    if (to >= old.to)
      this.set({ ...old, to, count: old.count + count, ids: [...old.ids, ...ids], othersTo }, false);
  }

  /** The topic was read up to this message, and only now it's known how many were unread there, and which. */
  learnTopic(topic: ReadTopic, to: number, count: number, ids: readonly number[]): void {
    const read = this.find(topic.chatId, topic.id);
    if (read?.to !== to) return;
    const all = { count: count + Math.max(0, read.count - topic.unreadCount), ids: [...read.ids, ...ids] };
    const othersTo = ids.length < count ? lastUnknown(ids, to) : topic.lastReadInboxMessageId;
    this.set({ ...read, ...all, othersTo });
  }

  /** The next run has to know how far the topic was read, and whether Telegram may. */
  keep(chatId: number, topicId: number, isSecret: boolean): void {
    const read = this.find(chatId, topicId);
    if (read) this.set({ ...read, isSecret });
  }

  /**
   * Telegram may know of it, but not of what was read since. TDLib forgets what it couldn't tell of a topic when it ends:
   * then the next run does.
   */
  async tell({ chatId: chat_id, topicId: forum_topic_id, to }: OwnRead): Promise<void> {
    if (forum_topic_id === undefined) return void this.td.ask(viewRequest(chat_id, [to]));
    if (this.find(chat_id, forum_topic_id)?.to === to) this.keep(chat_id, forum_topic_id, false);
    try {
      // It marks nothing in a topic that it wasn't asked for, and no message that it hasn't loaded.
      await this.td.query({ "@type": "getForumTopic", chat_id, forum_topic_id });
      await this.td.query({ "@type": "getMessage", chat_id, message_id: to });
      await this.td.query(viewRequest(chat_id, [to], forum_topic_id));
    } catch (error) {
      const now = this.find(chat_id, forum_topic_id);
      if (!TdError.saysGone(error) || !now) return;
      if (now.to === to) this.forget(chat_id, forum_topic_id);
      // Others have deleted the last message of it.
      else if (now.to < to) await this.tell(now);
    }
  }

  forget(chatId: number, topicId?: number): void {
    const key = keyOf(chatId, topicId);
    this.reads.delete(key);
    remember(this.td.preferences, key, undefined);
  }

  /** What the program hears in place of an update. */
  correct(update: TdUpdate): readonly TdUpdate[] {
    switch (update["@type"]) {
      case "updateUnreadChatCount":
      case "updateUnreadMessageCount":
        return [this.lists.correct(update, this.readChats)];
      case "updateScopeNotificationSettings":
        this.lists.follow(update);
        return [update, ...this.lists.renew(this.readChats)];
      case "updateChatIsMarkedAsUnread": {
        const { chat_id, is_marked_as_unread } = update;
        const chat = this.chats.get(chat_id);
        if (chat) this.chats.set(chat_id, { ...chat, is_marked_as_unread });
        return [update, ...this.lists.renew(this.readChats)];
      }
      case "updateNewChat": {
        const { chat } = update;
        const { type, notification_settings, chat_lists } = chat;
        const { last_read_inbox_message_id, unread_count, is_marked_as_unread } = chat;
        const counts = { last_read_inbox_message_id, unread_count, is_marked_as_unread };
        this.chats.set(chat.id, { type, notification_settings, chat_lists, ...counts });
        const read = this.renew(this.find(chat.id), chat, chat);
        return read ? [{ ...update, chat: less(chat, read) }, ...this.lists.renew(this.readChats)] : [update];
      }
    }
    const chat = "chat_id" in update && this.chats.get(update.chat_id);
    const news = chat && newsOf(chat, update);
    if (!news) return [update];
    const { chat_id } = update;
    const now = { ...chat, ...news };
    this.chats.set(chat_id, now);
    const read = this.find(chat_id);
    if (update["@type"] === "updateDeleteMessages" && update.is_permanent) this.forgetDeleted(update, now);
    if (update["@type"] !== "updateChatReadInbox")
      return read ? [update, ...this.recount(chat_id)] : [update];
    const { last_read_inbox_message_id: to } = chat;
    // When a group or channel has missed much, TDLib asks Telegram how far it was read, and forgets what it couldn't tell.
    if (now.last_read_inbox_message_id < to && now.unread_count > 0 && to > (now.emptiedTo ?? 0))
      void this.td.ask(viewRequest(chat_id, [to]));
    if (!read) return [update];
    this.renew(read, now, chat);
    return this.recount(chat_id);
  }

  /** TDLib answers with the same counts. */
  correctAnswer<T extends { readonly "@type": string }>(answer: T): T {
    const told = answer as T & (td.chat | td.forumTopic | td.forumTopics);
    switch (told["@type"]) {
      case "chat":
        return less(told, this.find(told.id));
      case "forumTopic":
        return less(told, this.renew(this.find(told.info.chat_id, told.info.forum_topic_id), told));
      case "forumTopics":
        return { ...told, topics: told.topics.map((topic) => this.correctAnswer(topic)) };
      default:
        return answer;
    }
  }

  /** What is left of it once Telegram counts anew: other devices may have read on, the oldest first, and others written. */
  private renew(read: OwnRead | undefined, now: Counts, before?: Counts): OwnRead | undefined {
    if (!read) return undefined;
    const { last_read_inbox_message_id: mark, unread_count: unread } = now;
    const ids = read.ids.filter((id) => id > mark);
    const known = read.ids.length - ids.length;
    let others = read.count - read.ids.length;
    if (read.topicId !== undefined) {
      const { othersTo = 0 } = read;
      // There were no more than numbers.
      const numbers = Math.floor((othersTo - mark) / messageIdStep);
      others = Math.min(others, numbers - ids.filter((id) => id <= othersTo).length);
    }
    if (before && mark > before.last_read_inbox_message_id) {
      // Others may have deleted some at the same time.
      const most = (mark - before.last_read_inbox_message_id) / messageIdStep;
      others -= Math.max(0, Math.min(before.unread_count - unread, most) - known);
    }
    let count = ids.length + Math.max(0, others);
    // Of some that were deleted TDLib tells only the count. Of most it tells a moment after that which they were.
    if (before && unread >= before.unread_count) count = Math.min(count, before.unread_count);
    const isOver = mark >= read.to && mark > read.from;
    if (isOver || (before && count === 0)) this.forget(read.chatId, read.topicId);
    else if (count !== read.count) this.set({ ...read, ids, count });
    return this.find(read.chatId, read.topicId);
  }

  private forgetDeleted({ chat_id, message_ids }: td.updateDeleteMessages, chat: Counts): void {
    const reads = this.all.filter(({ chatId }) => chatId === chat_id);
    const inTopics = reads.flatMap(({ topicId, ids }) => (topicId === undefined ? [] : ids));
    for (const read of reads) {
      const ids = read.ids.filter((id) => !message_ids.includes(id));
      const isOther = (id: number) =>
        id > chat.last_read_inbox_message_id &&
        (id <= read.to || inTopics.includes(id)) &&
        !read.ids.includes(id);
      // Of a topic nobody knows which others were in it.
      const gone = read.topicId === undefined ? message_ids.filter(isOther).length : 0;
      const count = ids.length + Math.max(0, read.count - read.ids.length - gone);
      // Telegram is told of a message that there is.
      const to = count === ids.length && message_ids.includes(read.to) ? (ids.at(-1) ?? read.to) : read.to;
      if (count !== read.count) this.set({ ...read, to, ids, count });
    }
  }

  /** What the program hears of a chat and its lists once more of it was read, or less. */
  private recount(chat_id: number): TdUpdate[] {
    const { last_read_inbox_message_id, unread_count } = this.chats.get(chat_id)!;
    const told = { chat_id, last_read_inbox_message_id, unread_count };
    return [
      { "@type": "updateChatReadInbox", ...less(told, this.find(chat_id)) },
      ...this.lists.renew(this.readChats),
    ];
  }

  private get readChats(): readonly ReadChat[] {
    const read: ReadChat[] = [];
    for (const { chatId, topicId, count } of this.reads.values()) {
      const chat = topicId === undefined && count > 0 && this.chats.get(chatId);
      // TDLib doesn't count a chat with nothing unread.
      if (chat && chat.unread_count > 0) read.push({ chat, count: Math.min(count, chat.unread_count) });
    }
    return read;
  }

  private set(read: OwnRead, isKept = true): void {
    const dropped = Math.max(0, read.ids.length - Math.min(read.count, mostIds));
    const othersTo = Math.max(read.othersTo ?? 0, read.ids[dropped - 1] ?? 0);
    const kept = { ...read, ids: read.ids.slice(dropped), othersTo };
    const key = keyOf(read.chatId, read.topicId);
    this.reads.set(key, kept);
    if (isKept) remember(this.td.preferences, key, JSON.stringify(kept));
  }
}

const keyOf = (chatId: number, topicId?: number) =>
  prefix + (topicId === undefined ? chatId : `${chatId}/${topicId}`);

/** Where the others lie when only these are known of what was read up to a message: they are the newest. */
const lastUnknown = (ids: readonly number[], to: number) => (ids[0] ?? to + messageIdStep) - messageIdStep;

/** Telegram's counts without what was read. */
function less<T extends Counts>(told: T, read: OwnRead | undefined): T {
  if (!read) return told;
  return {
    ...told,
    last_read_inbox_message_id: Math.max(told.last_read_inbox_message_id, read.to),
    unread_count: Math.max(0, told.unread_count - read.count),
  };
}

/** What an update says of a chat; undefined when that doesn't matter here. */
function newsOf(chat: ToldChat, update: TdUpdate): Partial<ToldChat> | undefined {
  switch (update["@type"]) {
    case "updateChatReadInbox": {
      const { last_read_inbox_message_id, unread_count } = update;
      return { last_read_inbox_message_id, unread_count };
    }
    case "updateChatNotificationSettings":
      return { notification_settings: update.notification_settings };
    case "updateChatAddedToList":
      return { chat_lists: [...chat.chat_lists, update.chat_list] };
    case "updateChatRemovedFromList":
      return { chat_lists: chat.chat_lists.filter((one) => !sameData(one, update.chat_list)) };
    case "updateDeleteMessages":
      return update.is_permanent || update.from_cache ? {} : { emptiedTo: chat.last_read_inbox_message_id };
    default:
      return undefined;
  }
}
