/*
 * Keeps the reply info of a channel's post in step with the comments in its discussion group. The
 * comment's thread leads to the post, whose interaction info is then rewritten in the channel's
 * store and sent as an update. Whether to add or subtract is read from the group's store, so that
 * must be changed before the call.
 */
import type * as td from "../../protocol/generated/td.ts";
import { interaction } from "../world/message.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

/** A comment came or is gone. It stands in the channel's group; the post that it belongs to tells how many there are. */
export function countComment(world: World, group: Chat, comment: td.message): void {
  const { topic_id: topic, sender_id } = comment;
  const channel = world.chats.find(group.linkedChatId);
  if (topic?.["@type"] !== "messageTopicThread" || !channel) return;
  // The threads map post ids to thread roots, so this searches by value and takes the key.
  const [postId] = [...channel.threads].find(([, root]) => root === topic.message_thread_id) ?? [];
  const post = postId === undefined ? undefined : channel.messages.get(postId);
  if (!post) return;
  const { reply_count = 0, recent_replier_ids = [] } = post.interaction_info?.reply_info ?? {};
  // From 4 replies, a stored comment makes 5 and a removed one 3.
  const isThere = group.messages.get(comment.id) !== undefined;
  const last_message_id = newestIn(group, topic.message_thread_id);
  const interaction_info = interaction({
    ...post.interaction_info,
    reply_info: {
      "@type": "messageReplyInfo",
      reply_count: Math.max(0, reply_count + (isThere ? 1 : -1)),
      recent_replier_ids: isThere ? [...recent_replier_ids, sender_id].slice(-3) : recent_replier_ids,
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

/** 0 for a post that nobody talks about any more. */
function newestIn(group: Chat, rootId: number): number {
  for (const { id, topic_id: topic } of group.messages.backwards(Number.MAX_SAFE_INTEGER)) {
    // Comments are newer than their root, so nothing further back can match.
    if (id <= rootId) break;
    if (topic?.["@type"] === "messageTopicThread" && topic.message_thread_id === rootId) return id;
  }
  return 0;
}
