import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { tlMessage } from "../world/tlMessage.ts";
import type { Methods } from "./Methods.ts";

/** Messages that wait for their date. */
export const scheduled: Methods = {
  "messages.getScheduledHistory": (account, { peer }) => {
    const chat = account.chatOf(peer);
    return listed(account, chat, () => true);
  },
  "messages.getScheduledMessages": (account, { peer, id: asked }) =>
    listed(account, account.chatOf(peer), (id) => asked.includes(id)),
  "messages.deleteScheduledMessages": (account, { peer, id: unwanted }) => {
    const chat = account.chatOf(peer);
    chat.scheduled = chat.scheduled.filter(({ id }) => !unwanted.includes(id));
    return account.updates({ _: "updateDeleteScheduledMessages", peer: chat.peer, messages: unwanted });
  },
  "messages.sendScheduledMessages": (account, { peer, id }) => {
    const chat = account.chatOf(peer);
    return account.updates(...id.flatMap((one) => sendScheduled(account, chat, one)));
  },
};

/** Its time has come, or the user doesn't want to wait for it. */
export function sendScheduled(account: TelegramAccount, chat: ServerChat, id: number): Written<"Update">[] {
  const waiting = chat.scheduled.find((message) => message.id === id);
  if (!waiting) return [];
  chat.scheduled = chat.scheduled.filter((message) => message !== waiting);
  const { id: _, randomId: __, ...content } = waiting;
  const message = account.addMessage(chat, account.me, waiting.text, {
    ...content,
    date: now(),
    schedule: "was sent on time",
  });
  const gone = { peer: chat.peer, messages: [id], sent_messages: [message.id] };
  return [{ _: "updateDeleteScheduledMessages", ...gone }, account.recordNew(chat, message)];
}

/** The last one first. */
function listed(
  account: TelegramAccount,
  chat: ServerChat,
  isAsked: (id: number) => boolean,
): Written<"messages.Messages"> {
  const messages = chat.scheduled.filter(({ id }) => isAsked(id)).sort((a, b) => b.date - a.date);
  return { _: "messages.messages", messages: messages.map((one) => tlMessage(chat, one, account.me)) };
}
