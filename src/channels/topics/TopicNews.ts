import type * as td from "../../../protocol/generated/td.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import type { TdUpdateOf } from "../../tdlib/TdUpdate.ts";
import type { TopicTable } from "./TopicTable.ts";

/** What is written in the topics of a forum. TDLib tells how much of it is unread only when it is asked for a topic. */
export class TopicNews {
  /** The unread messages that came since their topic was last asked for, so that deleted ones are noticed. */
  private readonly arrived = new Map<number, number>();
  /** For each answer on its way. */
  private readonly awaited = new Set<td.message[]>();

  constructor(
    private readonly table: TopicTable,
    /** The topic isn't as it was, or new. */
    private readonly refresh: (topicId: number) => void,
  ) {}

  /** The answer, and the messages that came meanwhile: Telegram may not have counted them yet. */
  async during<T>(answer: Promise<T>): Promise<[T, readonly td.message[]]> {
    const news: td.message[] = [];
    this.awaited.add(news);
    return [await answer.finally(() => this.awaited.delete(news)), news];
  }

  /** A topic as Telegram answers it, and what came since it was asked. */
  take(topic: td.forumTopic, news: readonly td.message[]): void {
    const id = topic.info.forum_topic_id;
    for (const [messageId, topicId] of this.arrived)
      if (topicId === id && messageId <= topic.last_read_inbox_message_id) this.arrived.delete(messageId);
    this.table.put(topic);
    for (const message of news) if (forumTopicId(message.topic_id) === id) this.count(message);
  }

  add(message: td.message): void {
    for (const news of this.awaited) news.push(message);
    this.count(message);
  }

  /** It was sent or failed, and has another id since. */
  replace(update: TdUpdateOf<"updateMessageSendFailed" | "updateMessageSendSucceeded">): void {
    const { message, old_message_id } = update;
    const topic = this.table.told.get(forumTopicId(message.topic_id) ?? 0);
    // What waits for its date isn't in the topic yet.
    if (!topic?.last_message || message.scheduling_state) return;
    if (topic.last_message.id <= Math.max(message.id, old_message_id))
      this.table.put({ ...topic, last_message: message });
  }

  remove(messageIds: readonly number[]): void {
    const deleted = new Set(messageIds);
    for (const [id, { last_message }] of this.table.told)
      if (last_message && deleted.has(last_message.id)) this.refresh(id);
    for (const news of this.awaited)
      news.splice(0, news.length, ...news.filter(({ id }) => !deleted.has(id)));
    for (const id of messageIds) {
      const topicId = this.arrived.get(id) ?? 0;
      const topic = this.table.told.get(topicId);
      if (!this.arrived.delete(id) || !topic) continue;
      // Whoever reads before Telegram has answered reads so many less.
      const isUnread = id > topic.last_read_inbox_message_id && topic.unread_count > 0;
      if (isUnread) this.table.put({ ...topic, unread_count: topic.unread_count - 1 });
      this.refresh(topicId);
    }
  }

  private count(message: td.message): void {
    const topicId = forumTopicId(message.topic_id);
    const topic = this.table.told.get(topicId ?? 0);
    if (!topic && topicId !== undefined) this.refresh(topicId);
    if (!topic || topicId === undefined) return;
    const isUnread = !message.is_outgoing && message.id > topic.last_read_inbox_message_id;
    if (isUnread) this.arrived.set(message.id, topicId);
    // TDLib may tell of older ones that it only now heard of: Telegram has counted them.
    if (message.id <= (topic.last_message?.id ?? 0)) return;
    const unread_count = topic.unread_count + (isUnread ? 1 : 0);
    this.table.put({ ...topic, last_message: message, unread_count });
  }
}
