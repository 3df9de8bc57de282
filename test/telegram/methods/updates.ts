import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ChannelEvent, ServerChat } from "../world/ServerChat.ts";
import { isInside } from "../world/ServerMember.ts";
import { now } from "../world/time.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { dialogOf } from "./chatLists.ts";
import type { Methods } from "./Methods.ts";

/** In seconds; who isn't told of what happens in a group asks more often. */
const askAgainAfter = ({ own }: ServerChat) => (isInside(own) ? 30 : 1);

/** What a device asks that was away. */
export const updates: Methods = {
  "updates.getState": (account) => stateOf(account),
  "updates.getDifference": (account, { pts, qts, date }) => {
    const secret = account.secretMessagesAfter(qts);
    const missed = account.events.filter((event) => event.pts > pts);
    if (missed.length > account.mostAtOnce) {
      const portion = missed.slice(0, account.mostAtOnce);
      return {
        _: "updates.differenceSlice",
        ...sort(portion),
        new_encrypted_messages: [],
        // All the rest comes with the last portion.
        intermediate_state: { ...stateOf(account), pts: portion.at(-1)!.pts, qts, date },
      };
    }
    const loose = account.looseUpdatesSince(date);
    const channels = account.allChats
      .filter(({ kind, events }) => kind === "channel" && events.some((event) => event.date >= date))
      .map((chat) => ({ _: "updateChannelTooLong" as const, channel_id: chat.id, pts: chat.pts }));
    if (missed.length + loose.length + channels.length + secret.length === 0)
      return { _: "updates.differenceEmpty", date: now(), seq: 1 };
    const { new_messages, other_updates } = sort(missed);
    return {
      _: "updates.difference",
      new_messages,
      new_encrypted_messages: secret,
      other_updates: [...other_updates, ...loose, ...channels],
      state: stateOf(account),
    };
  },
  "updates.getChannelDifference": (account, { channel, pts, limit }) => {
    const chat = account.chatOf(channel);
    const missed = chat.events.filter((event) => event.pts > pts);
    const rest = { final: true, timeout: askAgainAfter(chat), pts: chat.pts } as const;
    // A device that only now hears of the chat asks from 1.
    const isForgotten = pts < chat.pts - chat.events.reduce((sum, { count }) => sum + count, 0);
    if (missed.length > limit || isForgotten) return tooLong(account, chat);
    if (missed.length === 0) return { _: "updates.channelDifferenceEmpty", ...rest };
    const portion = missed.slice(0, account.mostAtOnce);
    const isLast = portion.length === missed.length;
    const reached = isLast ? rest : { ...rest, final: false, pts: portion.at(-1)!.pts };
    return { _: "updates.channelDifference", ...reached, ...sort(portion) };
  },
};

export const stateOf = (account: TelegramAccount): Written<"updates.State"> => ({
  _: "updates.state",
  pts: account.pts,
  qts: account.qts,
  date: now(),
  seq: 1,
  unread_count: 0,
});

/** New messages come apart from the rest, and before it. */
function sort(missed: readonly ChannelEvent[]): {
  readonly new_messages: Written<"Message">[];
  readonly other_updates: Written<"Update">[];
} {
  const new_messages: Written<"Message">[] = [];
  const other_updates: Written<"Update">[] = [];
  for (const { update, message } of missed) {
    // So a client that ended before it got its answer knows its own message again.
    if (message?.randomId !== undefined)
      other_updates.push({ _: "updateMessageID", id: message.id, random_id: message.randomId });
    if (update._ === "updateNewMessage" || update._ === "updateNewChannelMessage")
      new_messages.push(update.message);
    else other_updates.push(update);
  }
  return { new_messages, other_updates };
}

/** Too much happened: the client gets the newest messages and has to ask for the others. */
function tooLong(account: TelegramAccount, chat: ServerChat): Written<"updates.ChannelDifference"> {
  return {
    _: "updates.channelDifferenceTooLong",
    final: true,
    timeout: askAgainAfter(chat),
    dialog: dialogOf(account, chat),
    messages: chat.messages
      .slice(-10)
      .reverse()
      .map((message) => tlMessage(chat, message, account.me)),
  };
}
