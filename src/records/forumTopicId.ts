import type { MessageTopic } from "../../protocol/generated/td.ts";

/** Every message of a forum names its topic; those of other chats have none, or one of another kind. */
export function forumTopicId(topic: MessageTopic | undefined): number | undefined {
  return topic?.["@type"] === "messageTopicForum" ? topic.forum_topic_id : undefined;
}

/** The topic of whatever is written in a forum without one. */
export const generalTopicId = 1;
