/*
 * Puts a message from the server into a chat and sends the updates that go with it. The message
 * gets a fresh server id, is stored and announced, and then goes through the notification,
 * last-message, keyboard and comment-count steps. It must be in the store before those, because
 * countComment looks it up there to tell a new comment from a deleted one.
 */
import type * as td from "../../protocol/generated/td.ts";
import { fromUser, message } from "../world/message.ts";
import type { Chat } from "./Chat.ts";
import { countComment } from "./countComment.ts";
import { notify } from "./notify.ts";
import { followKeyboard } from "./replyKeyboards.ts";
import { topicFor } from "./topics.ts";
import type { World } from "./World.ts";

type Arriving = Pick<td.message, "sender_id" | "content"> & Partial<td.message>;

/** A message that comes from the server: it stands in the chat at once, and counts as unread unless it is the user's own. */
export function arrive(world: World, chat: Chat, fields: Arriving): td.message {
  const { sender_id } = fields;
  world.announce("chat", chat.id);
  const isOutgoing = sender_id["@type"] === "messageSenderUser" && sender_id.user_id === world.users.me;
  // The caller's fields override the defaults above them, the id included; topic_id comes last, so
  // it has passed through topicFor in any case.
  const arrived = message({
    id: chat.nextServerMessageId(),
    chat_id: chat.id,
    date: world.now(),
    is_outgoing: isOutgoing,
    is_channel_post: world.chats.groupOf(chat)?.is_channel ?? false,
    ...fields,
    topic_id: topicFor(chat, fields.topic_id),
  });
  if (!isOutgoing) {
    world.readMarks.count(chat, chat.record.unread_count + 1);
    if (arrived.contains_unread_mention) chat.unreadMentions.push(arrived.id);
  }
  // A private chat that the user deleted comes back.
  if (chat.id > 0) chat.home ??= "main";
  chat.messages.put(arrived);
  world.emit({ "@type": "updateNewMessage", message: arrived });
  if (!isOutgoing) notify(world, arrived);
  world.chats.lastMessageChanged(chat);
  followKeyboard(world, chat, arrived);
  countComment(world, chat, arrived);
  // Sent after updateNewMessage, so that a client knows the message before it hears the new count.
  if (arrived.contains_unread_mention) {
    const unread_mention_count = chat.unreadMentions.length;
    world.chats.change(
      chat,
      { unread_mention_count },
      { "@type": "updateChatUnreadMentionCount", chat_id: chat.id, unread_mention_count },
    );
  }
  return arrived;
}

export const sayOwn = (world: World, chat: Chat, content: td.MessageContent) =>
  arrive(world, chat, { sender_id: fromUser(world.users.me), content });
