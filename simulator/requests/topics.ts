/*
 * Runs forum topics and message threads: listing, creating, changing and deleting topics, and
 * reading the messages that belong to them. Topics live in chat.topics, while their messages stay
 * among the chat's other messages and are picked out with topicIdOf. Listing or fetching a topic
 * records it in chat.toldTopics, and the notification settings can be changed only for topics
 * recorded there. For threads, threadOf first settles which chat, root message and topic are
 * meant.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { ok, refuse, server } from "../core/requests.ts";
import { sayOwn } from "../state/arrive.ts";
import { type Chat, messageIdOf } from "../state/Chat.ts";
import { changeTopic, newTopic, presentTopic, topicIdOf, topicIn } from "../state/topics.ts";
import { fromUser } from "../world/message.ts";
import { checkPage, messageIn, messagesOf, page } from "./history.ts";

function forumOf({ world: { chats } }: Account, chatId: number): Chat {
  const chat = chats.get(chatId);
  if (!chats.groupOf(chat)?.is_forum) refuse(400, "The chat is not a forum");
  return chat;
}

/** TDLib knows only those topics that it was asked for. */
function told(chat: Chat, topic: td.forumTopic): td.forumTopic {
  // This mark is what setForumTopicNotificationSettings looks for later.
  chat.toldTopics.add(topic.info.forum_topic_id);
  return presentTopic(chat, topic);
}

/**
 * Replaces the topic with a changed copy and announces its whole info, even when the given changes
 * are empty.
 */
function changeInfo(account: Account, chat_id: number, id: number, info: Partial<td.forumTopicInfo>): td.ok {
  const chat = account.world.chats.get(chat_id);
  const old = topicIn(chat, id);
  const next = { ...old, info: { ...old.info, ...info } };
  chat.topics.set(id, next);
  account.emit({ "@type": "updateForumTopicInfo", info: next.info });
  return ok;
}

export const topicRequests = server({
  getForumTopics(account, { chat_id, query, offset_date, offset_forum_topic_id, limit }) {
    const chat = forumOf(account, chat_id);
    // Pinned topics come first, then those with the higher order. The order is compared as BigInt,
    // because as a plain number it could lose digits.
    const all = [...chat.topics.values()]
      .filter(({ info }) => info.name.toLowerCase().includes(query.toLowerCase()))
      .map((topic) => told(chat, topic))
      .sort((a, b) => Number(b.is_pinned) - Number(a.is_pinned) || Number(BigInt(b.order) - BigInt(a.order)));
    // A date of zero asks for the first page. Otherwise the page begins just after the offset
    // topic; if that topic isn't found, -1 + 1 gives 0 and the list starts from the top.
    const start = offset_date
      ? all.findIndex(({ info }) => info.forum_topic_id === offset_forum_topic_id) + 1
      : 0;
    const topics = all.slice(start, start + limit);
    // Only a page with more behind it gets offsets. With 45 topics and a limit of 20, the pages
    // starting at 0 and 20 have them; for the one at 40, 60 < 45 is false and the offsets are
    // zero.
    const last = start + limit < all.length ? topics.at(-1) : undefined;
    return {
      "@type": "forumTopics",
      total_count: all.length,
      topics,
      next_offset_date: last?.last_message?.date ?? 0,
      next_offset_message_id: last?.last_message?.id ?? 0,
      next_offset_forum_topic_id: last?.info.forum_topic_id ?? 0,
    };
  },

  getForumTopic(account, { chat_id, forum_topic_id }) {
    const chat = forumOf(account, chat_id);
    return told(chat, topicIn(chat, forum_topic_id));
  },

  getForumTopicHistory(account, request) {
    checkPage(request);
    const chat = account.world.chats.get(request.chat_id);
    return messagesOf(
      page(chat, request, undefined, (message) => topicIdOf(message) === request.forum_topic_id),
    );
  },

  createForumTopic(account, { chat_id, name, icon }) {
    const chat = account.world.chats.get(chat_id);
    // Server message ids are multiples of 2 ** 20, so message 5,242,880 gives topic 5. The id is
    // taken before sayOwn adds the opening message, whose number the topic shares.
    const id = chat.nextServerMessageId() / 2 ** 20;
    const shape = asStored<td.forumTopicIcon>(
      icon ?? { "@type": "forumTopicIcon", color: 0x6fb9f0, custom_emoji_id: "0" },
    );
    const info: td.forumTopicInfo = {
      "@type": "forumTopicInfo",
      chat_id,
      forum_topic_id: id,
      name,
      icon: shape,
      creation_date: account.now(),
      creator_id: fromUser(account.world.users.me),
      is_general: false,
      is_outgoing: true,
      is_closed: false,
      is_hidden: false,
      is_name_implicit: false,
    };
    chat.topics.set(id, newTopic(info));
    account.emit({ "@type": "updateForumTopicInfo", info });
    sayOwn(account.world, chat, {
      "@type": "messageForumTopicCreated",
      name,
      is_name_implicit: false,
      icon: shape,
    });
    return info;
  },

  editForumTopic: (account, { chat_id, forum_topic_id, name }) =>
    changeInfo(account, chat_id, forum_topic_id, name ? { name } : {}),
  // The request names no topic, because the general one has the fixed id 1.
  toggleGeneralForumTopicIsHidden: (account, { chat_id, is_hidden }) =>
    changeInfo(account, chat_id, 1, { is_hidden }),
  toggleForumTopicIsPinned({ world }, { chat_id, forum_topic_id, is_pinned }) {
    changeTopic(world, world.chats.get(chat_id), forum_topic_id, { is_pinned });
    return ok;
  },
  setForumTopicNotificationSettings(account, { chat_id, forum_topic_id, notification_settings }) {
    const { world } = account;
    const chat = world.chats.get(chat_id);
    // A topic counts as known only once getForumTopics or getForumTopic has shown it.
    if (!chat.toldTopics.has(forum_topic_id)) refuse(400, "Unknown forum topic identifier specified");
    const settings = asStored<td.chatNotificationSettings>(notification_settings);
    changeTopic(world, chat, forum_topic_id, { notification_settings: settings });
    // Nobody is told of the end.
    if (settings.mute_for > 0 && settings.mute_for < 86_400)
      account.later(settings.mute_for * 1000, () => {
        // Runs when a mute shorter than a day ends; a mute_for of 3600 seconds waits 3,600,000 ms.
        // The topic is read afresh, since it may have been deleted or changed in the meantime.
        const topic = chat.topics.get(forum_topic_id);
        // Compared by identity: if other settings have replaced these, this timer is out of date
        // and must not end the newer mute.
        if (topic?.notification_settings !== settings) return;
        chat.topics.set(forum_topic_id, { ...topic, notification_settings: { ...settings, mute_for: 0 } });
      });
    return ok;
  },

  deleteForumTopic(account, { chat_id, forum_topic_id }) {
    const chat = account.world.chats.get(chat_id);
    // The result isn't needed; the call makes a missing topic end the request before anything is
    // deleted.
    topicIn(chat, forum_topic_id);
    chat.topics.delete(forum_topic_id);
    const all = [...chat.messages.backwards(Number.MAX_SAFE_INTEGER)];
    // The ids are collected before the removal, because the update has to list them afterwards.
    const message_ids = all.filter((one) => topicIdOf(one) === forum_topic_id).map(({ id }) => id);
    for (const id of message_ids) chat.messages.remove(id);
    const gone = { message_ids, is_permanent: true, from_cache: false };
    account.emit({ "@type": "updateDeleteMessages", chat_id, ...gone });
    account.world.chats.lastMessageChanged(chat);
    return ok;
  },

  getMessageThread(account, { chat_id, message_id }) {
    const { chat, root, topic } = threadOf(account, chat_id, message_id);
    const answers = [...chat.messages.forwards(root)].filter((message) => topicIdOf(message) === topic);
    // The newest answer also serves as the read mark on both sides, in keeping with an unread
    // count of 0. Without answers it is 0.
    const last = answers.at(-1)?.id ?? 0;
    return {
      "@type": "messageThreadInfo",
      chat_id: chat.id,
      message_thread_id: root,
      reply_info: {
        "@type": "messageReplyInfo",
        reply_count: answers.length,
        recent_replier_ids: answers.slice(-3).map(({ sender_id }) => sender_id),
        last_read_inbox_message_id: last,
        last_read_outbox_message_id: last,
        last_message_id: last,
      },
      unread_message_count: 0,
      messages: [messageIn(chat, root)],
    };
  },

  getMessageThreadHistory(account, request) {
    checkPage(request);
    const { chat, root, topic } = threadOf(account, request.chat_id, request.message_id);
    return messagesOf(
      page(chat, request, undefined, (message) => message.id === root || topicIdOf(message) === topic),
    );
  },
});

/** Comments on a channel's post stand in the linked group, below the post's copy there. */
function threadOf(
  account: Account,
  chat_id: number,
  message_id: number,
): { chat: Chat; root: number; topic: number } {
  const chat = account.world.chats.get(chat_id);
  const group = account.world.chats.groupOf(chat);
  if (!group?.is_channel) {
    // A message outside any topic starts its own thread, so its id serves as the topic.
    const topic = topicIdOf(messageIn(chat, message_id)) ?? message_id;
    // A forum's topic bears the number of the message that opened it.
    return { chat, topic, root: group?.is_forum ? messageIdOf(topic) : topic };
  }
  // For a channel, the chat handed back is the linked group, not the one asked about. The threads
  // map leads from the post's id to the id of its copy there.
  const linked = account.world.chats.find(chat.linkedChatId) ?? refuse(400, "Message has no comments");
  const root = chat.threads.get(message_id) ?? refuse(400, "Message has no comments");
  return { chat: linked, root, topic: root };
}
