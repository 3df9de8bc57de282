import type { ForumTopic } from "../../../channels/topics/ForumTopic.ts";
import type { ForumTopics } from "../../../channels/topics/ForumTopics.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { generalTopicId } from "../../../records/forumTopicId.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** The topic that a message goes to which answers this one. None outside forums, and for a new post, which asks for it. */
export function nextTopic(
  state: ConversationState,
  topics: ForumTopics,
  answered: ChatMessage | undefined = state.writing.answered,
): ForumTopic | undefined {
  if (state.topicId !== undefined) return state.topic;
  const topicId = answered?.topicId ?? (state.isFeed ? undefined : generalTopicId);
  return state.isForum && topicId !== undefined ? topics.of(state.chatId).find(topicId) : undefined;
}
