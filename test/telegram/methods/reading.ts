import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { entitiesOfInput } from "../world/entitiesOfInput.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { draftUpdate } from "../world/tlSorting.ts";
import type { Methods } from "./Methods.ts";

/** How far the user has read, and what they are writing. */
export const reading: Methods = {
  "messages.readHistory": (account, { peer, max_id }) => {
    const chat = account.chatOf(peer);
    chat.readTo(max_id);
    account.neighbours?.read(account, chat);
    account.record(null, readMark(account, chat));
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: 1 };
  },
  "channels.readHistory": (account, { channel, max_id }) => {
    const chat = account.chatOf(channel);
    chat.readTo(max_id);
    account.neighbours?.read(account, chat);
    account.recordLoosely(() => readMark(account, chat));
    return true;
  },
  "messages.readMessageContents": (account, { id }) => {
    for (const chat of account.allChats) if (chat.kind !== "channel") open(account, chat, id);
    account.record(null, { _: "updateReadMessagesContents", messages: id });
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: 1 };
  },
  "channels.readMessageContents": (account, { channel, id }) => {
    const chat = account.chatOf(channel);
    open(account, chat, id);
    account.mention({ _: "updateChannelReadMessagesContents", channel_id: chat.id, messages: id });
    return true;
  },
  "messages.setTyping": (account, { peer, action }) => {
    account.neighbours?.type(account, account.chatOf(peer), action);
    return true;
  },
  "messages.saveDraft": (account, { peer, message, reply_to, ...query }) => {
    const chat = account.chatOf(peer);
    const answer = reply_to?._ === "inputReplyToMessage" ? reply_to : undefined;
    const entities = entitiesOfInput(account, query.entities);
    const isEmpty = !message && !answer?.reply_to_msg_id;
    const draft = { _: "draftMessage", message, entities, reply_to, date: now() } as const;
    keepDraft(account, chat, answer?.top_msg_id, isEmpty ? undefined : draft);
    return true;
  },
  "messages.getAllDrafts": (account) =>
    account.updates(...account.allChats.filter(({ draft }) => draft).map((chat) => draftUpdate(chat))),
};

/** What the user is writing in a chat or one of its topics. */
export function keepDraft(
  account: TelegramAccount,
  chat: ServerChat,
  topicId: number | undefined,
  draft?: Written<"DraftMessage">,
): void {
  const topic = topicId === undefined ? undefined : chat.topics.get(topicId);
  (topic ?? chat).draft = draft;
  account.recordLoosely(draftUpdate(chat, topic), { isKept: true });
}

/** The file of what can be heard or seen once goes. */
function open(account: TelegramAccount, chat: ServerChat, ids: readonly number[]): void {
  const opened = chat.messages.filter(({ id }) => ids.includes(id));
  for (const message of opened) {
    message.isOpened = true;
    const { media } = message;
    if (media && "ttl_seconds" in media && media.ttl_seconds)
      message.media = { _: media._, ttl_seconds: media.ttl_seconds };
  }
  account.neighbours?.open(account, chat, opened);
}

/** How far the user has read a chat. */
export function readMark(account: TelegramAccount, chat: ServerChat): Written<"Update"> {
  const read = {
    folder_id: chat.folder || undefined,
    max_id: chat.readInbox,
    still_unread_count: account.unreadIn(chat).length,
  };
  return chat.kind === "channel"
    ? { _: "updateReadChannelInbox", channel_id: chat.id, pts: chat.pts, ...read }
    : ({ _: "updateReadHistoryInbox", peer: chat.peer, ...read } as Written<"Update">);
}
