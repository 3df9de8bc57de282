import type { TopicList } from "../../../channels/topics/TopicList.ts";
import type { HistoryLoader } from "../history/HistoryLoader.ts";
import { inTime } from "../history/inTime.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { HeaderLoader } from "./HeaderLoader.ts";

/** Keeps the conversation of one topic in step with the forum's list of topics, which hears everything first. */
export class OpenTopic {
  constructor(
    private readonly state: ConversationState,
    private readonly topics: TopicList,
    private readonly topicId: number,
    private readonly header: HeaderLoader,
    private readonly history: HistoryLoader,
  ) {}

  /** Without a network the topic may never be told: then the conversation opens with what is known. */
  async open(): Promise<void> {
    this.state.resources.add(this.topics.addListener(() => this.show()));
    await inTime(this.topics.whenKnown(this.topicId));
    this.show();
  }

  private show(): void {
    const { state } = this;
    if (this.topics.wasDeleted(this.topicId) && !state.isDisposed) {
      state.successorId = state.chatId;
      state.notifySoon();
    }
    const topic = this.topics.find(this.topicId);
    if (state.isDisposed || !topic || topic === state.topic) return;
    const { topic: before } = state;
    state.topic = topic;
    state.isMuted = topic.isMuted;
    state.isMarkedAsUnread = false;
    state.unreadCount = topic.unreadCount;
    state.lastReadInboxMessageId = topic.lastReadInboxMessageId;
    state.lastReadOutboxMessageId = topic.lastReadOutboxMessageId;
    if (topic.isClosed !== (before?.isClosed ?? false)) this.header.showRights();
    if (topic.lastMessage && topic.lastMessage !== before?.lastMessage)
      this.history.noteLatest(topic.lastMessage);
    state.notifySoon();
  }
}
