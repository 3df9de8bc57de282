import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { entitiesOfInput } from "../world/entitiesOfInput.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { tlMessage, tlReactions } from "../world/tlMessage.ts";
import { mediaOfInput } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** What the user does with messages that are there. */
export const editing: Methods = {
  "messages.editMessage": (account, query) => {
    const chat = account.chatOf(query.peer);
    const { schedule_date: date } = query;
    const message = date ? chat.scheduled.find(({ id }) => id === query.id) : chat.find(query.id);
    if (!message) throw new TelegramError(400, "MESSAGE_ID_INVALID");
    const isSame = query.message === message.text && (!date || date === message.date);
    if (isSame && !query.media) throw new TelegramError(400, "MESSAGE_NOT_MODIFIED");
    if (query.message !== undefined) {
      message.text = query.message;
      message.entities = entitiesOfInput(account, query.entities);
    }
    if (query.media?._ === "inputMediaPoll" && message.poll) {
      // Nothing else can be changed.
      message.poll.poll = { ...message.poll.poll, closed: query.media.poll.closed };
    } else if (query.media) message.media = mediaOfInput(account, query.media);
    if (date) {
      message.date = date;
      return account.updates({
        _: "updateNewScheduledMessage",
        message: tlMessage(chat, message, account.me),
      });
    }
    message.edited = now();
    return account.updates(account.recordEdit(chat, message));
  },
  "messages.deleteMessages": (account, { id, revoke }) => {
    for (const chat of account.allChats) {
      if (chat.kind === "channel") continue;
      const gone = chat.messages.filter((message) => id.includes(message.id));
      if (revoke) account.neighbours?.remove(account, chat, gone);
      chat.messages = chat.messages.filter((message) => !gone.includes(message));
    }
    account.record(null, { _: "updateDeleteMessages", messages: id }, undefined, id.length);
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: id.length };
  },
  "channels.deleteMessages": (account, { channel, id }) => {
    const chat = account.chatOf(channel);
    account.recordRemoval(chat, id);
    return { _: "messages.affectedMessages", pts: chat.pts, pts_count: id.length };
  },
  "messages.deleteHistory": (account, { peer, max_id, revoke }) => {
    const chat = account.chatOf(peer);
    const ids = chat.messages.map(({ id }) => id).filter((id) => max_id === 0 || id <= max_id);
    account.recordRemoval(chat, ids, Boolean(revoke));
    return { _: "messages.affectedHistory", pts: account.pts, pts_count: ids.length, offset: 0 };
  },
  "messages.sendReaction": (account, { peer, msg_id, reaction = [] }) => {
    const chat = account.chatOf(peer);
    const message = account.messageOf(chat, msg_id);
    const emoji = reaction.flatMap((one) => (one._ === "reactionEmoji" ? [one.emoticon] : []));
    if (emoji.length > 0) message.reactions.set(account.me, emoji);
    else message.reactions.delete(account.me);
    account.neighbours?.react(account, chat, message);
    return account.updates({
      _: "updateMessageReactions",
      peer: chat.peer,
      msg_id,
      reactions: tlReactions(message, account.me),
    });
  },
  "messages.getMessagesReactions": (account, { peer, id }) => {
    const chat = account.chatOf(peer);
    return account.updates(
      ...id.flatMap((msg_id) => {
        const message = chat.find(msg_id);
        if (!message) return [];
        const reactions = tlReactions(message, account.me);
        return [{ _: "updateMessageReactions" as const, peer: chat.peer, msg_id, reactions }];
      }),
    );
  },
  "messages.unpinAllMessages": (account, { peer, top_msg_id }) => {
    const chat = account.chatOf(peer);
    const candidates = top_msg_id ? chat.thread(top_msg_id) : chat.messages;
    const ids = candidates.filter(({ isPinned }) => isPinned).map(({ id }) => id);
    recordPins(account, chat, ids, false);
    const { pts } = chat.kind === "channel" ? chat : account;
    return { _: "messages.affectedHistory", pts, pts_count: ids.length, offset: 0 };
  },
  "messages.updatePinnedMessage": (account, { peer, id, unpin, pm_oneside }) => {
    const chat = account.chatOf(peer);
    account.messageOf(chat, id);
    const updates = [recordPins(account, chat, [id], !unpin, !pm_oneside)];
    if (!unpin && !pm_oneside) {
      const action = { _: "messageActionPinMessage" } as const;
      updates.push(
        account.recordNew(chat, account.addMessage(chat, account.me, "", { action, replyTo: id })),
      );
    }
    return account.updates(...updates);
  },
};

/** Pins messages or takes them down. */
export function recordPins(
  account: TelegramAccount,
  chat: ServerChat,
  ids: readonly number[],
  isPinned: boolean,
  isForAll = true,
): Written<"Update"> {
  if (isForAll) account.neighbours?.pin(account, chat, ids, (...theirs) => recordPins(...theirs, isPinned));
  for (const message of chat.messages) if (ids.includes(message.id)) message.isPinned = isPinned;
  const change = { pinned: isPinned, messages: ids };
  const update =
    chat.kind === "channel"
      ? ({ _: "updatePinnedChannelMessages", channel_id: chat.id, ...change } as const)
      : ({ _: "updatePinnedMessages", peer: chat.peer, ...change } as const);
  return account.record(chat, update, undefined, ids.length);
}
