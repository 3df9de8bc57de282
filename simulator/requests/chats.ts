/*
 * Lists chats, opens and closes them, and keeps their read marks, unread mentions and drafts.
 * Reading by `viewMessages` and by `readChatList` goes through `readUpTo`, which tells
 * `world.readMarks`; other changes of a chat's record go through `world.chats`. How often a chat
 * is open decides whether viewing counts as reading. While the server is offline, read marks and
 * drafts are also kept as untold.
 */
import type * as td from "../../protocol/generated/td.ts";
import { asStored } from "../core/asStored.ts";
import { local, mixed, ok, refuse, server } from "../core/requests.ts";
import { type Chat, isPossibleId } from "../state/Chat.ts";
import { keyOfList } from "../state/ChatLists.ts";
import { openPrivateChat } from "../state/openPrivateChat.ts";
import { changeTopic, readTopic, topicIdOf } from "../state/topics.ts";
import type { World } from "../state/World.ts";

/**
 * `total` may be larger than the number of chats given, when these are one page of a longer list.
 */
export const chatsOf = (chats: readonly Chat[], total = chats.length): td.chats => ({
  "@type": "chats",
  total_count: total,
  chat_ids: chats.map((chat) => chat.id),
});

/** Marks messages up to `id` as read and tells what changed. */
export function readUpTo(world: World, chat: Chat, id: number): void {
  // The mark moves only forward; an older id or the same one changes nothing.
  if (id <= chat.record.last_read_inbox_message_id) return;
  const newest = chat.messages.newest?.id ?? 0;
  // The count can't rise by reading: with 5 unread and 3 messages above `id` it becomes 3, with 8
  // above it stays 5. At the newest message it is 0.
  const unread_count = id >= newest ? 0 : Math.min(chat.record.unread_count, chat.messages.countAbove(id));
  world.readMarks.tell(chat, { last_read_inbox_message_id: id, unread_count });
}

/** The one change of a chat that TDLib tells before what follows from it for the lists. */
function mark(world: World, chat: Chat, is_marked_as_unread: boolean): void {
  world.emit({ "@type": "updateChatIsMarkedAsUnread", chat_id: chat.id, is_marked_as_unread });
  world.chats.change(chat, { is_marked_as_unread });
}

/**
 * `left` are the mentions that remain, `seen` those just read. Each update carries the final
 * count, not a countdown, and is emitted even for a message the chat doesn't hold.
 */
function setUnreadMentions(world: World, chat: Chat, left: number[], seen: readonly number[]): void {
  chat.unreadMentions = left;
  const unread_mention_count = left.length;
  for (const message_id of seen) {
    const message = chat.messages.get(message_id);
    if (message) chat.messages.put({ ...message, contains_unread_mention: false });
    world.emit({ "@type": "updateMessageMentionRead", chat_id: chat.id, message_id, unread_mention_count });
  }
  world.chats.change(chat, { unread_mention_count });
}

/**
 * Views from these places count as reading the history; other sources need `force_read`.
 */
const historySources = new Set([
  "messageSourceChatHistory",
  "messageSourceForumTopicHistory",
  "messageSourceOther",
]);

export const chatRequests = {
  ...local({
    getChat: (account, { chat_id }) => account.world.chats.object(account.world.chats.get(chat_id)),

    async loadChats(account, { chat_list, limit }) {
      if (limit <= 0) refuse(400, "Parameter limit must be positive");
      const { chats } = account.world;
      // Checks the list first, so that a bad list isn't mistaken for the "Not Found" that tells
      // the program there is nothing more to load.
      chats.checkList(keyOfList(chat_list));
      if (!chats.load(keyOfList(chat_list), Math.min(limit, 100))) refuse(404, "Not Found");
      return ok;
    },

    async getChats(account, { chat_list, limit }) {
      if (limit <= 0) refuse(400, "Parameter limit must be positive");
      const { chats } = account.world;
      const key = keyOfList(chat_list);
      chats.checkList(key);
      const sorted = chats.sorted(key);
      // Loads as many as are about to be returned. With 250 chats and a limit of 20, the answer
      // has 20 ids and a total of 250.
      chats.loadAtLeast(key, Math.min(limit, sorted.length));
      return chatsOf(sorted.slice(0, limit), sorted.length);
    },

    openChat(account, { chat_id }) {
      // A count and not a flag, since a chat may be opened more than once; each opening needs its
      // own `closeChat`.
      account.world.chats.get(chat_id).timesOpen += 1;
      return ok;
    },

    closeChat(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      // Closing more often than opening stops at 0, so the next opening still counts.
      chat.timesOpen = Math.max(0, chat.timesOpen - 1);
      if (!chat.isOpen) account.world.readMarks.tellLate(chat);
      return ok;
    },

    viewMessages(account, { chat_id, message_ids, source, force_read }) {
      const { world } = account;
      const chat = world.chats.get(chat_id);
      if (!message_ids.every(isPossibleId)) refuse(400, "Invalid message identifier");
      // Without a source, an open chat is taken as its history being looked at.
      const inHistory = source ? historySources.has(source["@type"]) : chat.isOpen;
      // A closed chat is read only with `force_read`, which also makes up for a source that isn't
      // history. Otherwise the view is accepted without effect.
      if (message_ids.length === 0 || !(inHistory || force_read) || !(chat.isOpen || force_read)) return ok;
      const seen = chat.unreadMentions.filter((id) => message_ids.includes(id));
      if (seen.length > 0) {
        const left = chat.unreadMentions.filter((id) => !message_ids.includes(id));
        setUnreadMentions(world, chat, left, seen);
      }
      // Ids the chat has no message for drop out here, so they don't count as another topic.
      const messages = message_ids.flatMap((id) => chat.messages.get(id) ?? []);
      if (source?.["@type"] === "messageSourceForumTopicHistory") {
        const topics = new Set(messages.map(topicIdOf));
        if (topics.size > 1) refuse(400, "All messages must be from the same forum topic");
        // A topic that hasn't been told to the program yet is skipped. The return below keeps the
        // read mark of the whole chat where it is.
        for (const topic of topics)
          if (topic && chat.toldTopics.has(topic)) readTopic(world, chat, topic, Math.max(...message_ids));
        return ok;
      }
      // Taken before `readUpTo`, because `keepUntold` is to get the record from before this view.
      const { record } = chat;
      // The 0 stands in when no id is known; `Math.max` of nothing would be -Infinity.
      readUpTo(world, chat, Math.max(...message_ids.filter((id) => chat.messages.get(id)), 0));
      if (!account.server.isOnline) world.readMarks.keepUntold(chat, record);
      return ok;
    },

    setChatDraftMessage(account, { chat_id, topic_id, draft_message }) {
      const { chats } = account.world;
      const chat = chats.get(chat_id);
      if (!chats.isWritable(chat)) refuse(400, "Have no write access to the chat");
      // The date is the simulator's, whatever the request says. A null draft stays null and is
      // passed on as such.
      const draft = draft_message && asStored<td.draftMessage>({ ...draft_message, date: account.now() });
      if (topic_id?.["@type"] === "messageTopicForum") {
        changeTopic(account.world, chat, topic_id.forum_topic_id, { draft_message: draft });
      } else {
        // Kept before `draftChanged`, while the chat still has its former draft.
        if (!account.server.isOnline) account.world.untoldDrafts.keep(chat);
        chats.draftChanged(chat, draft);
      }
      return ok;
    },
  }),

  ...mixed({
    /** A chat that TDLib never had is asked for, unless the program can do with an empty one. */
    async createPrivateChat(account, { user_id, force }) {
      const { chats } = account.world;
      // The server is asked only for a chat that isn't there yet; with `force` the chat is opened
      // without asking.
      if (!force && !chats.find(user_id)) await account.askServer("createPrivateChat");
      return chats.object(openPrivateChat(account.world, user_id));
    },
  }),

  ...server({
    toggleChatIsMarkedAsUnread(account, { chat_id, is_marked_as_unread }) {
      mark(account.world, account.world.chats.get(chat_id), is_marked_as_unread);
      return ok;
    },

    readChatList(account, { chat_list }) {
      const { world } = account;
      for (const chat of world.chats.sorted(keyOfList(chat_list))) {
        // A chat without messages gives 0, which leaves its mark alone.
        readUpTo(world, chat, chat.messages.newest?.id ?? 0);
        if (chat.record.is_marked_as_unread) mark(world, chat, false);
      }
      return ok;
    },
  }),
};
