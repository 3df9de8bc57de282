/*
 * Searches chats, messages and public names in the simulated world. Message searches turn the
 * request into one predicate with acceptor and run it over a chat's messages from the newest back,
 * while chat searches compare titles and usernames. Long walks are bounded by searchDepth, so a
 * count may cover only part of a chat. Paging differs by request: a position in the results, the
 * id of a message, or a date with chat and message ids.
 */
import type * as td from "../../protocol/generated/td.ts";
import { local, mixed, type Received, refuse, server } from "../core/requests.ts";
import { needAccess } from "../state/access.ts";
import type { Chat } from "../state/Chat.ts";
import { keyOfList } from "../state/ChatLists.ts";
import { openPrivateChat } from "../state/openPrivateChat.ts";
import { topicIdOf } from "../state/topics.ts";
import type { World } from "../state/World.ts";
import { fitsName } from "../text/fitsName.ts";
import { textOfContent } from "../text/textOfContent.ts";
import { chatsOf } from "./chats.ts";
import { checkPage, page } from "./history.ts";
import { matches, userMatches } from "./users.ts";

const failedFilter = "searchMessagesFilterFailedToSend";

type Filter = Received<td.SearchMessagesFilter$Input> | undefined;

/** How far back one search looks before it asks to go on. */
const searchDepth = 30_000;

const kinds: Readonly<Record<string, readonly td.MessageContent["@type"][]>> = {
  searchMessagesFilterAudio: ["messageAudio"],
  searchMessagesFilterDocument: ["messageDocument"],
  searchMessagesFilterPhoto: ["messagePhoto"],
  searchMessagesFilterVideo: ["messageVideo"],
  searchMessagesFilterVoiceNote: ["messageVoiceNote"],
  searchMessagesFilterPhotoAndVideo: ["messagePhoto", "messageVideo"],
};

function passes(message: td.message, filter: Filter): boolean {
  const type = filter?.["@type"] ?? "searchMessagesFilterEmpty";
  // Filters by kind of content are settled by the table; the switch below has those that need a
  // closer look.
  if (kinds[type]) return kinds[type].includes(message.content["@type"]);
  switch (type) {
    case "searchMessagesFilterUrl": {
      const { content } = message;
      const text =
        content["@type"] === "messageText"
          ? content.text
          : "caption" in content
            ? content.caption
            : undefined;
      // The ending covers both a plain link and a text with a link behind it, textEntityTypeUrl
      // and textEntityTypeTextUrl.
      return text?.entities.some((entity) => /Url$/.test(entity.type["@type"])) ?? false;
    }
    case "searchMessagesFilterPinned":
      return message.is_pinned;
    case "searchMessagesFilterEmpty":
    // Passes everything here, because acceptor has already compared the sending state.
    case failedFilter:
      return true;
    default:
      // Thrown while a message is being tested, so a search that reaches no message doesn't refuse
      // the filter.
      return refuse(400, `${type} is not simulated`);
  }
}

/** Among messages of one date: above 0 when this one comes after that place, the newest of a chat first. */
const inOrder = (message: td.message, [chatId = 0, id = 0]: readonly number[]): number =>
  message.chat_id - chatId || id - message.id;

/**
 * Undefined means that the topic isn't restricted.
 */
const topicOf = (topic: Received<td.MessageTopic$Input> | undefined) => {
  if (topic?.["@type"] === "messageTopicForum") return topic.forum_topic_id;
  return topic?.["@type"] === "messageTopicThread" ? topic.message_thread_id : undefined;
};

type Wanted = Pick<Received<td.searchChatMessages>, "query" | "filter" | "sender_id" | "topic_id">;

function acceptor({ query, filter, sender_id, topic_id }: Wanted): (message: td.message) => boolean {
  // Senders are compared as JSON text, which needs the same fields in the same order on both
  // sides.
  const sender = sender_id && JSON.stringify(sender_id);
  const topic = topicOf(topic_id);
  // Telegram finds only what it has, and the library only those that it can't send.
  const state = filter?.["@type"] === failedFilter ? "messageSendingStateFailed" : undefined;
  // Without the failed filter the wanted state is undefined, so messages still being sent are left
  // out as well as failed ones. The cheap tests come first and the text is compared last. A query
  // of blanks accepts every text.
  return (message) =>
    message.sending_state?.["@type"] === state &&
    (!sender || JSON.stringify(message.sender_id) === sender) &&
    (topic === undefined || topicIdOf(message) === topic) &&
    passes(message, filter) &&
    (!query.trim() || matches(textOfContent(message.content), query));
}

const isSecret = (chat: Chat) => chat.record.type["@type"] === "chatTypeSecret";

const chatTitle = (world: World, chat: Chat) => {
  const { title, type } = chat.record;
  // Private and secret chats have a user_id in their type and take the usernames of that user; the
  // others take those of their group, if there is one.
  const { usernames } = "user_id" in type ? world.users.get(type.user_id) : (world.chats.groupOf(chat) ?? {});
  return `${title} ${usernames?.active_usernames.join(" ") ?? ""}`;
};

export const searchRequests = {
  ...local({
    searchChats(account, { query, limit }) {
      const { world } = account;
      const all = [...world.chats.sorted("main"), ...world.chats.sorted("archive")];
      // A blank query finds nothing instead of everything. The total below counts the matches
      // before the limit cuts them.
      const found = query.trim() === "" ? [] : all.filter((chat) => fitsName(chatTitle(world, chat), query));
      return chatsOf(found.slice(0, limit), found.length);
    },

    searchSecretMessages(account, { chat_id, query, filter, offset, limit }) {
      const { chats } = account.world;
      // A chat_id of 0 stands for all secret chats.
      const searched = chat_id === 0 ? [...chats.all].filter(isSecret) : [chats.get(chat_id)];
      const wanted = { query, filter, sender_id: undefined, topic_id: undefined };
      const found = searched
        .flatMap((chat) => [...chat.messages.backwards(Number.MAX_SAFE_INTEGER)].filter(acceptor(wanted)))
        .sort((a, b) => b.date - a.date || inOrder(a, [b.chat_id, b.id]));
      // The offset is a position in the sorted matches: with 120 found and a limit of 50, the
      // pages start at 0, 50 and 100, and the last has no next offset.
      const start = Number(offset);
      const end = start + limit;
      const messages = query.trim() === "" ? [] : found.slice(start, end);
      const next_offset = messages.length > 0 && end < found.length ? String(end) : "";
      return { "@type": "foundMessages", total_count: found.length, messages, next_offset };
    },
  }),

  ...mixed({
    async searchChatMessages(account, request) {
      const chat = account.world.chats.get(request.chat_id);
      checkPage(request);
      needAccess(account.world, chat);
      // In a secret chat only a filter without text can be searched for.
      if (isSecret(chat) && (request.query || !request.filter))
        refuse(500, "Message search is not supported in secret chats");
      // Messages that failed to send are known only locally, so looking for them doesn't need the
      // server.
      if (request.filter?.["@type"] !== failedFilter) await account.askServer("searchChatMessages");
      const accepts = acceptor(request);
      if (request.filter?.["@type"] === "searchMessagesFilterPinned") {
        // Their ids are known without looking at the whole past.
        const all = chat.pinnedMessages
          .flatMap((id) => chat.messages.get(id) ?? [])
          .filter(accepts)
          .reverse();
        // Ids are compared as in a list with the newest first, and 0 starts from the newest. The
        // next page starts below the last id given, and 0 says that the end has been reached.
        const from = request.from_message_id || Number.POSITIVE_INFINITY;
        const messages = all.filter(({ id }) => id < from).slice(0, request.limit);
        const last = messages.at(-1);
        return {
          "@type": "foundChatMessages",
          total_count: all.length,
          messages,
          next_from_message_id: last && last !== all.at(-1) ? last.id : 0,
        };
      }
      let looked = 0;
      let stoppedAt = 0;
      // Up to searchDepth messages are tested. The next one, the 30,001st, is let through whether
      // it matches or not, so that its id marks where to go on, and the filter behind takes it out
      // again. Later ones are turned down.
      const messages = page(chat, request, undefined, (message) => {
        looked += 1;
        if (looked > searchDepth) {
          stoppedAt ||= message.id;
          return stoppedAt === message.id;
        }
        return accepts(message);
      }).filter(({ id }) => id !== stoppedAt);
      const last = messages.at(-1);
      const isFull = messages.length >= request.limit;
      // A total of -1 says that the number isn't known, since the walk ended early. A full page
      // goes on from its last message even if the depth was reached too, or the matches in between
      // would be lost. With neither, the next id is 0 and the search is over.
      return {
        "@type": "foundChatMessages",
        total_count: isFull || stoppedAt ? -1 : messages.length,
        messages,
        next_from_message_id: isFull && last ? last.id : stoppedAt,
      };
    },
  }),

  ...server({
    getChatMessageCount(account, { chat_id, filter, topic_id }) {
      const chat = account.world.chats.get(chat_id);
      if (!filter) return { "@type": "count", count: chat.messages.count };
      const accepts = acceptor({ query: "", filter, topic_id, sender_id: undefined });
      let count = 0;
      let left = searchDepth;
      for (const message of chat.messages.backwards(Number.MAX_SAFE_INTEGER)) {
        // Tested before the decrement takes effect, so exactly searchDepth messages are looked at
        // and older ones aren't counted.
        if (left-- <= 0) break;
        if (accepts(message)) count += 1;
      }
      return { "@type": "count", count };
    },

    /** Of the newest one it is 1. */
    getChatMessagePosition(account, { chat_id, filter, topic_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      const accepts = acceptor({ query: "", filter, topic_id, sender_id: undefined });
      const message = chat.messages.get(message_id);
      if (isSecret(chat) || !message || !accepts(message)) refuse(400, "Message not found by the filter");
      // Starting from one id lower counts the message itself. With two newer matches the position
      // is 3.
      return { "@type": "count", count: [...chat.messages.forwards(message_id - 1)].filter(accepts).length };
    },

    searchMessages(account, request) {
      const { chat_list, query, filter, chat_type_filter, offset, limit, min_date, max_date } = request;
      const { chats } = account.world;
      const lists = chat_list
        ? chats.sorted(keyOfList(chat_list))
        : [...chats.sorted("main"), ...chats.sorted("archive")];
      const wanted = { query, filter, sender_id: undefined, topic_id: undefined };
      // An album's messages have one date, so a page may end between them.
      const [date = Number.POSITIVE_INFINITY, ...position] = offset ? offset.split(":").map(Number) : [];
      // Only what comes after the last message of the previous page is taken. After "100:5:20",
      // messages of date 100 pass with id 19 in chat 5 or any id in chat 7, but id 21 in chat 5
      // doesn't. Without an offset the date is infinite and everything passes.
      const isFurther = (message: td.message) =>
        message.date < date || (message.date === date && inOrder(message, position) > 0);
      const found: td.message[] = [];
      // The depth is shared among the chats, to keep a search over many of them bounded: 10 chats
      // get 600 messages each, 200 chats get 150.
      const depth = Math.ceil(searchDepth / Math.max(50, lists.length));
      for (const chat of lists) {
        // The program asks for channels alone, or for all.
        if (isSecret(chat) || (chat_type_filter && !chats.groupOf(chat)?.is_channel)) continue;
        const accepts = acceptor(wanted);
        let left = depth;
        for (const message of chat.messages.backwards(Number.MAX_SAFE_INTEGER)) {
          // Going back in time, the first message older than min_date ends the chat. Messages that
          // are too new are skipped but still use up the depth.
          if (left-- <= 0 || message.date < min_date) break;
          if (isFurther(message) && (!max_date || message.date <= max_date) && accepts(message))
            found.push(message);
        }
      }
      // The order has to agree with isFurther, or pages would repeat or lose messages.
      found.sort((a, b) => b.date - a.date || inOrder(a, [b.chat_id, b.id]));
      const messages = found.slice(0, limit);
      const last = messages.at(-1);
      return {
        "@type": "foundMessages",
        total_count: found.length,
        messages,
        next_offset: found.length > messages.length && last ? `${last.date}:${last.chat_id}:${last.id}` : "",
      };
    },

    searchChatsOnServer: (account, { query, limit }) =>
      chatsOf(
        [...account.world.chats.all]
          .filter((chat) => chat.home && fitsName(chat.record.title, query))
          .slice(0, limit),
      ),

    searchPublicChats(account, { query }) {
      const { world } = account;
      // Fewer than four characters, not counting blanks around them, find nothing.
      if (query.trim().length < 4) return chatsOf([]);
      const strangers = [...world.chats.all].filter(
        (chat) =>
          !chat.home && world.chats.groupOf(chat)?.usernames && fitsName(chatTitle(world, chat), query),
      );
      // Contacts and the user themselves are left out, as are people without usernames.
      const people = [...world.users.all].filter(
        (user) =>
          user.usernames && !user.is_contact && user.id !== world.users.me && userMatches(world, user, query),
      );
      return chatsOf([...strangers, ...people.map((user) => openPrivateChat(world, user.id))]);
    },

    searchPublicChat(account, { username }) {
      const { world } = account;
      const name = username.replace(/^@/, "").toLowerCase();
      const has = (names: td.usernames | undefined) =>
        names?.active_usernames.some((other) => other.toLowerCase() === name) ?? false;
      for (const chat of world.chats.all)
        if (has(world.chats.groupOf(chat)?.usernames)) return world.chats.object(chat);
      for (const user of world.users.all)
        if (has(user.usernames)) return world.chats.object(openPrivateChat(world, user.id));
      return refuse(400, "USERNAME_NOT_OCCUPIED");
    },
  }),
};
