import { reportError } from "../../base/reportError.ts";
import { messageIdStep } from "../../tdlib/messageIdStep.ts";
import { viewRequest } from "../../tdlib/reads/viewRequest.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import type { ForumTopic } from "./ForumTopic.ts";
import type { TopicsOwner } from "./ForumTopics.ts";
import type { LoadedTopics } from "./LoadedTopics.ts";

/** No topic's id: what was read whatever the topic. */
const everyTopic = 0;

/** What the user reads in the topics of a forum, each of which has a mark of its own, and what that leaves of the forum. */
export class TopicReads {
  constructor(
    private readonly account: TopicsOwner,
    private readonly topics: LoadedTopics,
  ) {
    topics.addListener(() => void this.follow().catch(reportError));
  }

  /** Topics in which something is unread, hidden ones too. */
  private get unread(): readonly ForumTopic[] {
    return this.topics.all.filter(({ unreadCount }) => unreadCount > 0);
  }

  /** Up to this message everything is read, whatever its topic; 0 when that isn't known, or Telegram mustn't know. */
  get wholeReadTo(): number {
    const { unread, topics } = this;
    const isSecret = ({ id }: ForumTopic) => this.account.td.reads.find(topics.chatId, id)?.isSecret;
    if (!topics.isComplete || topics.isOutdated || topics.all.some(isSecret)) return 0;
    if (unread.length === 0) return Math.max(0, ...topics.all.map(({ lastMessage }) => lastMessage?.id ?? 0));
    return Math.min(...unread.map(({ lastReadInboxMessageId }) => lastReadInboxMessageId));
  }

  /**
   * The user has read the topic to this message, so many unread ones, of which some are known. Shows at once; Telegram is
   * told by who marks the message.
   */
  read(topicId: number, messageId: number, count: number, ids: readonly number[] = []): void {
    const { topics } = this;
    const { reads } = this.account.td;
    if (messageId <= (reads.find(topics.chatId, topicId)?.to ?? 0)) return;
    const topic = topics.told.get(topicId);
    // Without a line nobody knows how much is unread there.
    const seen = topic && topics.isKnown(topicId) ? Math.min(count, topic.unread_count) : ids.length;
    reads.readTopic(topics.chatId, topicId, messageId, seen, ids);
    // What comes next is counted from here, also before TDLib has marked the others.
    const unread_count = Math.max(0, (topic?.unread_count ?? 0) - seen);
    if (topic) topics.put({ ...topic, last_read_inbox_message_id: messageId, unread_count });
    // The forum's count follows its topics once all are here as Telegram has them. Without a network that may be never.
    if (seen > 0 && !topics.isCurrent) reads.leave(topics.chatId, Math.max(0, this.forumCount - seen));
  }

  /** The user has done with everything up to this message, whatever its topic. */
  readAll(to: number, isSecret: boolean): void {
    const { topics } = this;
    const { reads } = this.account.td;
    // More may have been read in secret.
    if (to < (reads.find(topics.chatId, everyTopic)?.to ?? 0)) return;
    reads.readTopic(topics.chatId, everyTopic, to, 0);
    reads.keep(topics.chatId, everyTopic, isSecret);
    const { error } = topics;
    if (topics.isCurrent) this.goOn();
    // While somebody reads, this comes several times a second.
    else if (!(error instanceof TdError && error.waitLeft > 0)) void topics.load();
  }

  /** Goes on with that once all topics are known. If the program ends before, the next run does. */
  goOn(): void {
    this.readEach().catch(() => {});
  }

  private async readEach(): Promise<void> {
    const { td } = this.account;
    const { chatId, all } = this.topics;
    const whole = td.reads.find(chatId, everyTopic);
    if (!whole) return;
    const { to, isSecret } = whole;
    const isUntold = (topicId: number) => !isSecret && td.reads.find(chatId, topicId)?.isSecret;
    const due = all.filter(({ id, unreadCount }) => unreadCount > 0 || isUntold(id));
    const wholeTo = ({ lastMessage }: ForumTopic) =>
      lastMessage && lastMessage.id <= to ? lastMessage.id : 0;
    for (const topic of due) {
      if (!wholeTo(topic)) continue;
      this.read(topic.id, wholeTo(topic), Infinity);
      td.reads.keep(chatId, topic.id, isSecret);
    }
    if (!isSecret) await td.whenUpToDate();
    for (const topic of due) {
      const last = wholeTo(topic);
      // TDLib marks nothing in a topic that was only told among all others, before it knew what was missed.
      if (!isSecret) await td.ask({ "@type": "getForumTopic", chat_id: chatId, forum_topic_id: topic.id });
      // Others may have deleted it since.
      const isThere =
        last > 0 && !isSecret && (await td.ask({ "@type": "getMessage", chat_id: chatId, message_id: last }));
      const [ids, count] = isThere ? [[last]] : await this.unreadUpTo(to, topic);
      // Others may have deleted some of what was taken for read, or do so later.
      if (count !== undefined) td.reads.learnTopic(topic, last, count, ids);
      if (ids.length === 0) continue;
      if (!isSecret) {
        await td.ask(viewRequest(chatId, ids.slice(-1), topic.id));
        // What came since counts again.
        if (!isThere && td.reads.find(chatId, topic.id)?.to === last) {
          td.reads.forget(chatId, topic.id);
          this.topics.refresh(topic.id);
        }
      } else if (!last) this.read(topic.id, ids.at(-1)!, ids.length, ids);
      if (isSecret) td.reads.keep(chatId, topic.id, true);
    }
    if (td.reads.find(chatId, everyTopic)?.to === to) td.reads.forget(chatId, everyTopic);
  }

  /** The newest messages that were unread in a topic, and not newer than this one; and how many there were in all. */
  private async unreadUpTo(messageId: number, topic: ForumTopic): Promise<[number[], number]> {
    const from_message_id = Math.floor(messageId / messageIdStep + 1) * messageIdStep;
    const limit = 100;
    const page = { chat_id: topic.chatId, forum_topic_id: topic.id, from_message_id, offset: 0, limit };
    const { messages } = await untilAnswered(
      () => this.account.td.query({ "@type": "getForumTopicHistory", ...page }),
      () => !this.topics.isDisposed,
    );
    const isRead = (id: number) => id <= topic.lastReadInboxMessageId;
    const ids = messages.flatMap((message) => (message?.is_outgoing === false ? message.id : []));
    const unread = ids.filter((id) => !isRead(id) && id <= messageId).reverse();
    const areAll = messages.length < limit || ids.some(isRead);
    return [unread, areAll ? unread.length : topic.unreadCount];
  }

  /** For the forum Telegram goes on counting what was read in its topics, and it may count what comes before it tells it. */
  private async follow(): Promise<void> {
    const { topics } = this;
    const count = () => this.unread.reduce((sum, { unreadCount }) => sum + unreadCount, 0);
    const isAnswered = topics.isComplete && !(topics.isOutdated && topics.hasFailed);
    if (!isAnswered || count() === this.forumCount) return;
    await topics.whenRenewed();
    if (!topics.isOutdated) this.account.td.reads.leave(topics.chatId, count());
  }

  /** How much the list of chats has unread of the forum. */
  private get forumCount(): number {
    return this.account.chats.find(this.topics.chatId)?.unreadCount ?? 0;
  }
}
