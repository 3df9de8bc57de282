import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";
import type { Chat } from "./Chat.ts";
import { defaultNotifications } from "./openPrivateChat.ts";
import type { World } from "./World.ts";

const general = 1;

export const newTopic = (info: td.forumTopicInfo): td.forumTopic => ({
  "@type": "forumTopic",
  info,
  order: "0",
  is_pinned: false,
  unread_count: 0,
  last_read_inbox_message_id: 0,
  last_read_outbox_message_id: 0,
  unread_mention_count: 0,
  unread_reaction_count: 0,
  unread_poll_vote_count: 0,
  notification_settings: defaultNotifications,
});

export const topicIdOf = ({ topic_id }: td.message): number | undefined => {
  if (topic_id?.["@type"] === "messageTopicForum") return topic_id.forum_topic_id;
  return topic_id?.["@type"] === "messageTopicThread" ? topic_id.message_thread_id : undefined;
};

/** In a forum whatever names no topic lands in the general one, silently also what names a thread. */
export function topicFor(chat: Chat, wanted: td.MessageTopic | undefined): td.MessageTopic | undefined {
  if (chat.topics.size === 0 || wanted?.["@type"] === "messageTopicForum") return wanted;
  return { "@type": "messageTopicForum", forum_topic_id: general };
}

export const topicIn = (chat: Chat, id: number): td.forumTopic =>
  chat.topics.get(id) ?? refuse(404, "Not Found");

/** With its last message, the order that follows from it, and what is unread. */
export function presentTopic(chat: Chat, topic: td.forumTopic): td.forumTopic {
  const id = topic.info.forum_topic_id;
  let last: td.message | undefined;
  let unread_count = 0;
  for (const message of chat.messages.backwards(Number.MAX_SAFE_INTEGER)) {
    if (last && message.id <= topic.last_read_inbox_message_id) break;
    if (topicIdOf(message) !== id) continue;
    last ??= message;
    if (!message.is_outgoing && message.id > topic.last_read_inbox_message_id) unread_count += 1;
  }
  if (!last) return topic;
  const order = String((BigInt(last.date) << 32n) + BigInt(Math.floor(last.id / 2 ** 20)));
  return { ...topic, last_message: last, order, unread_count };
}

/** The update has neither the unread count nor the last message. */
export function changeTopic(world: World, chat: Chat, id: number, change: Partial<td.forumTopic>): void {
  const topic = { ...topicIn(chat, id), ...change };
  chat.topics.set(id, topic);
  const { info: _, order: __, unread_count: ___, last_message: ____, "@type": _____, ...told } = topic;
  world.emit({ "@type": "updateForumTopic", chat_id: chat.id, forum_topic_id: id, ...told });
}

/** Marks what was read in one topic. The forum has a mark and a count of its own, which stay. */
export function readTopic(world: World, chat: Chat, id: number, messageId: number): void {
  if (messageId <= topicIn(chat, id).last_read_inbox_message_id) return;
  changeTopic(world, chat, id, { last_read_inbox_message_id: messageId });
}
