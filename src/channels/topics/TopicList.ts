import { topicDeleted } from "../../chat/model/outbox/topicDeleted.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import type { TopicsOwner } from "./ForumTopics.ts";
import { LoadedTopics } from "./LoadedTopics.ts";
import { TopicReads } from "./TopicReads.ts";
import { unknownTopic } from "./unknownTopic.ts";

/**
 * The topics of one forum. `load()` asks for them, as often as a view opens; `topics` are those to show, in their order.
 * `isLoading`, `hasFailed` and `isComplete` tell what an empty list means. `search(text)` finds by name, `find(id)` gives
 * any topic, the hidden ones too. Views read all this with `useSelector(account.topics.of(chatId), …)`.
 */
export class TopicList extends LoadedTopics {
  readonly reads: TopicReads;
  private readonly deleted = new Set<number>();

  constructor(
    chatId: number,
    account: TopicsOwner,
    private readonly onDeleted: (topicId: number) => void,
  ) {
    super(chatId, account);
    this.reads = new TopicReads(account, this);
    const following = account.people.changes.listen(({ id, what }) => {
      if (id === chatId && what === "group") this.followGroup();
    });
    this.connections.add(following);
  }

  /** False also when nobody knows. */
  wasDeleted(topicId: number): boolean {
    return this.deleted.has(topicId) && !this.told.has(topicId);
  }

  /** For `ForumTopics`, which hands on what concerns this forum. */
  handle(update: TdUpdate): void {
    handle(this.handlers, update);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateForumTopicInfo: ({ info }) => {
      const known = this.told.get(info.forum_topic_id);
      if (!known) this.refresh(info.forum_topic_id);
      this.put({ ...(known ?? unknownTopic), info });
    },
    updateForumTopic: ({ "@type": _, chat_id: __, forum_topic_id: id, ...news }) => {
      const known = this.told.get(id);
      if (!known) return;
      const { last_read_inbox_message_id: readTo, unread_count } = known;
      const isRead = news.last_read_inbox_message_id >= (known.last_message?.id ?? 0);
      const hasRead = news.last_read_inbox_message_id > readTo;
      // An older answer may still be on its way.
      if (hasRead && isRead)
        this.account.td.reads.readTopic(this.chatId, id, news.last_read_inbox_message_id, unread_count);
      this.put({
        ...known,
        // One that was deleted isn't named any more.
        draft_message: undefined,
        ...news,
        last_read_inbox_message_id: Math.max(news.last_read_inbox_message_id, readTo),
        unread_count: isRead ? 0 : unread_count,
      });
      // How much is left of the forum only all topics together tell.
      if (hasRead && !this.isComplete) void this.load();
      if (hasRead && !isRead) this.refresh(id);
    },
    updateNewMessage: ({ message }) => {
      if (!message.scheduling_state) this.news.add(message);
    },
    // Any topic may have had some.
    zelkMessagesSkipped: () => void this.loadAnew(),
    updateChatReadInbox: () => this.publishing.schedule(),
    updateMessageSendSucceeded: (update) => this.news.replace(update),
    updateMessageSendFailed: (update) => {
      this.news.replace(update);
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
      if (is_permanent && !from_cache) this.news.remove(message_ids);
    },
  };

  protected goOn(): void {
    this.reads.goOn();
  }

  protected lose(topicId: number): void {
    this.deleted.add(topicId);
    this.forget(topicId);
    this.account.td.reads.forget(this.chatId, topicId);
    this.onDeleted(topicId);
  }

  /** The group may be no forum any more: what was written in its topics stands among all its messages. */
  private followGroup(): void {
    const group = this.account.people.group(this.chatId);
    if (group?.["@type"] !== "supergroup" || group.is_forum) return;
    // It may become one again.
    this.isComplete = false;
    for (const topicId of [...this.told.keys()]) this.lose(topicId);
  }
}
