import type * as td from "../../protocol/generated/td.ts";
import { interaction } from "../world/message.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

/** A comment stands in the channel's group; the post that it belongs to tells how many there are. */
export function countComment(world: World, group: Chat, comment: td.message): void {
  const { topic_id: topic, id: last_message_id, sender_id } = comment;
  const channel = world.chats.find(group.linkedChatId);
  if (topic?.["@type"] !== "messageTopicThread" || !channel) return;
  const [postId] = [...channel.threads].find(([, root]) => root === topic.message_thread_id) ?? [];
  const post = postId === undefined ? undefined : channel.messages.get(postId);
  if (!post) return;
  const { reply_count = 0, recent_replier_ids = [] } = post.interaction_info?.reply_info ?? {};
  const interaction_info = interaction({
    ...post.interaction_info,
    reply_info: {
      "@type": "messageReplyInfo",
      reply_count: reply_count + 1,
      recent_replier_ids: [...recent_replier_ids, sender_id].slice(-3),
      last_read_inbox_message_id: last_message_id,
      last_read_outbox_message_id: last_message_id,
      last_message_id,
    },
  });
  channel.messages.put({ ...post, interaction_info });
  world.emit({
    "@type": "updateMessageInteractionInfo",
    chat_id: channel.id,
    message_id: post.id,
    interaction_info,
  });
}
