import { TelegramError } from "../line/TelegramSession.ts";
import { now } from "../world/time.ts";
import { tlReactions } from "../world/tlMessage.ts";
import { mediaOfInput } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** What the user does with messages that are there. */
export const editing: Methods = {
  "messages.editMessage": (account, query) => {
    const chat = account.chatOf(query.peer);
    const message = account.messageOf(chat, query.id);
    if (query.message === message.text && !query.media) throw new TelegramError(400, "MESSAGE_NOT_MODIFIED");
    if (query.message !== undefined) {
      message.text = query.message;
      message.entities = query.entities;
    }
    if (query.media) message.media = mediaOfInput(account, query.media);
    message.edited = now();
    return account.updates(account.recordEdit(chat, message));
  },
  "messages.deleteMessages": (account, { id }) => {
    for (const chat of account.allChats)
      if (chat.kind !== "channel")
        chat.messages = chat.messages.filter((message) => !id.includes(message.id));
    account.record(null, { _: "updateDeleteMessages", messages: id }, undefined, id.length);
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: id.length };
  },
  "channels.deleteMessages": (account, { channel, id }) => {
    const chat = account.chatOf(channel);
    account.recordRemoval(chat, id);
    return { _: "messages.affectedMessages", pts: chat.pts, pts_count: id.length };
  },
  "messages.deleteHistory": (account, { peer }) => {
    const chat = account.chatOf(peer);
    const ids = chat.messages.map(({ id }) => id);
    account.recordRemoval(chat, ids);
    return { _: "messages.affectedHistory", pts: account.pts, pts_count: ids.length, offset: 0 };
  },
  "messages.sendReaction": (account, { peer, msg_id, reaction = [] }) => {
    const chat = account.chatOf(peer);
    const message = account.messageOf(chat, msg_id);
    const emoji = reaction.flatMap((one) => (one._ === "reactionEmoji" ? [one.emoticon] : []));
    if (emoji.length > 0) message.reactions.set(account.me, emoji);
    else message.reactions.delete(account.me);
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
  "messages.updatePinnedMessage": (account, { peer, id, unpin }) => {
    const chat = account.chatOf(peer);
    account.messageOf(chat, id).isPinned = !unpin;
    const change = { pinned: !unpin, messages: [id] };
    return account.updates(
      account.record(
        chat,
        chat.kind === "channel"
          ? { _: "updatePinnedChannelMessages", channel_id: chat.id, ...change }
          : { _: "updatePinnedMessages", peer: chat.peer, ...change },
      ),
    );
  },
};
