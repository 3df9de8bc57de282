import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { mediaKind } from "../world/mediaKind.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { answeredBy, tlMessage, tlReplies } from "../world/tlMessage.ts";
import type { Methods } from "./Methods.ts";

interface Page {
  readonly offset_id: number;
  readonly offset_date?: number;
  readonly add_offset: number;
  readonly limit: number;
  readonly max_id: number;
  readonly min_id: number;
}

/** Messages that are there already. */
export const history: Methods = {
  "messages.getHistory": (account, query) => {
    const chat = account.chatOf(query.peer);
    return pageOf(account, chat, chat.messages, query);
  },
  "messages.search": (account, query) => {
    const chat = account.chatOf(query.peer);
    const writer = query.from_id && account.chatOf(query.from_id).writerId;
    // A post has no writer but its channel.
    const isFrom = ({ from }: ServerMessage) =>
      writer === undefined || (!chat.isBroadcast && from === writer);
    const searched = query.top_msg_id ? chat.thread(query.top_msg_id) : chat.messages;
    const found = searched.filter((message) => fits(message, query.q, query.filter) && isFrom(message));
    return pageOf(account, chat, found, query);
  },
  "messages.searchGlobal": (account, query) => {
    const found = account.allChats
      .flatMap((chat) => chat.messages.map((message) => ({ chat, message })))
      .filter(({ message }) => fits(message, query.q, query.filter))
      .sort((a, b) => b.message.date - a.message.date)
      .slice(0, query.offset_id ? 0 : query.limit);
    return {
      _: "messages.messagesSlice",
      count: found.length,
      messages: found.map(({ chat, message }) => tlMessage(chat, message, account.me)),
    };
  },
  "messages.getSearchCounters": (account, { peer, filters }) => {
    const { messages } = account.chatOf(peer);
    return filters.map((filter) => ({
      _: "messages.searchCounter",
      filter,
      count: messages.filter((message) => fits(message, "", filter)).length,
    })) as Written<"Vector<messages.SearchCounter>">;
  },
  "messages.getMessages": (account, { id: asked }) => ({
    _: "messages.messages",
    messages: asked.map((one) => {
      for (const chat of account.allChats)
        if (chat.kind !== "channel" && find(chat, one)) return told(account, chat, one);
      return told(account, account.savedMessages, one);
    }),
  }),
  "channels.getMessages": (account, { channel, id: asked }) => {
    const chat = account.chatOf(channel);
    return {
      _: "messages.channelMessages",
      pts: chat.pts,
      count: asked.length,
      messages: asked.map((one) => told(account, chat, one)),
    };
  },
  "messages.getMessagesViews": (account, { peer, id }) => {
    const chat = account.chatOf(peer);
    return {
      _: "messages.messageViews",
      views: id.map((one) => {
        const message = chat.find(one);
        return { _: "messageViews", views: 7, forwards: 1, replies: message && tlReplies(chat, message) };
      }),
    };
  },
};

/** The newest first. */
export function pageOf(
  account: TelegramAccount,
  chat: ServerChat,
  list: readonly ServerMessage[],
  { offset_id, offset_date = 0, add_offset, limit, max_id, min_id }: Page,
): Written<"messages.Messages"> {
  const all = list.toSorted((a, b) => b.id - a.id);
  const isBefore = ({ id, date }: ServerMessage) => (offset_id ? id < offset_id : date < offset_date);
  const found = offset_id || offset_date ? all.findIndex(isBefore) : 0;
  const offset_id_offset = found < 0 ? all.length : found;
  const start = offset_id_offset + add_offset;
  const messages = all
    .slice(Math.max(0, start), Math.max(0, start + limit))
    .filter(({ id }) => (!max_id || id < max_id) && (!min_id || id > min_id))
    .map((message) => tlMessage(chat, message, account.me));
  return chat.kind === "channel"
    ? { _: "messages.channelMessages", pts: chat.pts, count: all.length, offset_id_offset, messages }
    : { _: "messages.messagesSlice", count: all.length, offset_id_offset, messages };
}

function find(chat: ServerChat, asked: Read<"InputMessage">): ServerMessage | undefined {
  switch (asked._) {
    case "inputMessageID":
      return chat.find(asked.id);
    case "inputMessageReplyTo":
      return chat.find(answeredBy(chat.find(asked.id)) ?? 0);
    case "inputMessagePinned":
      return chat.messages.findLast(({ isPinned }) => isPinned);
    default:
      return undefined;
  }
}

function told(account: TelegramAccount, chat: ServerChat, asked: Read<"InputMessage">): Written<"Message"> {
  const message = find(chat, asked);
  if (message) return tlMessage(chat, message, account.me);
  const id = "id" in asked ? Number(asked.id) : 0;
  // What the message answers is gone, and not the message itself.
  const isAnswered = asked._ === "inputMessageReplyTo";
  return { _: "messageEmpty", id: isAnswered ? (answeredBy(chat.find(id)) ?? 0) : id };
}

function fits(
  { action, text, media, isPinned }: ServerMessage,
  words: string,
  filter: Read<"MessagesFilter">,
): boolean {
  if (action || !text.toLowerCase().includes(words.toLowerCase())) return false;
  const kind = mediaKind(media);
  switch (filter._) {
    case "inputMessagesFilterEmpty":
      return true;
    case "inputMessagesFilterPhotos":
      return kind === "photo";
    case "inputMessagesFilterPhotoVideo":
      return kind === "photo" || kind === "video";
    case "inputMessagesFilterVideo":
      return kind === "video";
    case "inputMessagesFilterDocument":
      return kind === "file";
    case "inputMessagesFilterGif":
      return kind === "gif";
    case "inputMessagesFilterMusic":
      return kind === "music";
    case "inputMessagesFilterVoice":
      return kind === "voice";
    case "inputMessagesFilterRoundVoice":
      return kind === "voice" || kind === "round";
    case "inputMessagesFilterPinned":
      return Boolean(isPinned);
    case "inputMessagesFilterUrl":
      return /https?:/.test(text);
    default:
      return false;
  }
}
