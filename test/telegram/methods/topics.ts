import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { addTopic, topicColor } from "../world/addTopic.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerTopic } from "../world/ServerTopic.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { peerOf } from "../world/tlPeer.ts";
import type { Methods } from "./Methods.ts";

/** A forum's topics. */
export const topics: Methods = {
  "messages.getForumTopics": (account, { peer, q = "", offset_id, limit }) => {
    const chat = account.chatOf(peer);
    const all = [...chat.topics.values()]
      .filter(({ title }) => title.toLowerCase().includes(q.toLowerCase()))
      .sort((a, b) => newestIn(chat, b).id - newestIn(chat, a).id);
    const rest = offset_id ? all.filter((topic) => newestIn(chat, topic).id < offset_id) : all;
    return { ...listed(account, chat, rest.slice(0, limit)), count: all.length };
  },
  "messages.getForumTopicsByID": (account, { peer, topics: ids }) => {
    const chat = account.chatOf(peer);
    const known = ids.flatMap((id) => chat.topics.get(id) ?? []);
    const deleted = ids.filter((id) => !chat.topics.has(id));
    return listed(account, chat, known, deleted);
  },
  "messages.createForumTopic": (account, { peer, title, random_id }) => {
    const chat = account.chatOf(peer);
    const { id } = addTopic(account, chat, title, account.me);
    return account.updates(
      { _: "updateMessageID", id, random_id },
      account.recordNew(chat, account.messageOf(chat, id)),
    );
  },
  "messages.editForumTopic": (account, { peer, topic_id, title, closed, hidden }) => {
    const chat = account.chatOf(peer);
    const topic = chat.topics.get(topic_id);
    if (!topic) throw new TelegramError(400, "TOPIC_ID_INVALID");
    if (title !== undefined) topic.title = title;
    if (closed !== undefined) topic.isClosed = closed;
    if (hidden !== undefined) topic.isHidden = hidden;
    const action = { _: "messageActionTopicEdit", title, closed, hidden } as const;
    const message = account.addMessage(chat, account.me, "", { action, thread: chat.threadOf(topic_id) });
    return account.updates(account.recordNew(chat, message));
  },
  "messages.updatePinnedForumTopic": (account, { peer, topic_id, pinned }) => {
    const chat = account.chatOf(peer);
    const topic = chat.topics.get(topic_id);
    if (!topic) throw new TelegramError(400, "TOPIC_ID_INVALID");
    topic.isPinned = pinned;
    return account.updates({ _: "updatePinnedForumTopic", peer: chat.peer, topic_id, pinned });
  },
};

const newestIn = (chat: ServerChat, { id }: ServerTopic) => chat.thread(id).at(-1)!;

function listed(
  account: TelegramAccount,
  chat: ServerChat,
  some: readonly ServerTopic[],
  deleted: readonly number[] = [],
): Written<"messages.ForumTopics"> {
  return {
    _: "messages.forumTopics",
    count: some.length,
    topics: [
      ...some.map((topic) => tlTopic(account, chat, topic)),
      ...deleted.map((id) => ({ _: "forumTopicDeleted", id }) as const),
    ],
    messages: some.map((topic) => tlMessage(chat, newestIn(chat, topic), account.me)),
    pts: chat.pts,
  };
}

function tlTopic(account: TelegramAccount, chat: ServerChat, topic: ServerTopic): Written<"ForumTopic"> {
  const unread = account.unreadIn(chat, topic);
  return {
    _: "forumTopic",
    id: topic.id,
    my: topic.creator === account.me,
    closed: topic.isClosed,
    hidden: topic.isHidden,
    pinned: topic.isPinned,
    date: topic.date,
    peer: chat.peer,
    title: topic.title,
    icon_color: topicColor,
    top_message: newestIn(chat, topic).id,
    read_inbox_max_id: topic.readInbox,
    read_outbox_max_id: topic.readOutbox,
    unread_count: unread.length,
    unread_mentions_count: 0,
    unread_reactions_count: 0,
    unread_poll_votes_count: 0,
    from_id: peerOf(topic.creator),
    notify_settings: { _: "peerNotifySettings", mute_until: topic.mutedUntil },
    draft: topic.draft,
  };
}
