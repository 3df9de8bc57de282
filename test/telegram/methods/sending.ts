import { TelegramError } from "../line/TelegramSession.ts";
import type { Long, Query, Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlMessage.ts";
import { mediaOfInput } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** What the account's user sends. */
export const sending: Methods = {
  "messages.sendMessage": (account, query) => {
    const chat = openFor(account, query.peer);
    const message = place(account, chat, query.random_id, {
      text: query.message,
      entities: query.entities,
      ...answerTo(chat, query.reply_to),
    });
    if (query.clear_draft) chat.draft = undefined;
    if (chat.kind === "channel" || chat === account.savedMessages) return sent(account, chat, [message]);
    const { pts } = account.recordNew(chat, message) as { pts: number };
    return {
      _: "updateShortSentMessage",
      out: true,
      id: message.id,
      pts,
      pts_count: 1,
      date: message.date,
      entities: message.entities?.length ? message.entities : undefined,
    };
  },
  "messages.sendMedia": (account, query) => {
    const chat = openFor(account, query.peer);
    return sent(account, chat, [
      place(account, chat, query.random_id, {
        text: query.message,
        entities: query.entities,
        media: mediaOfInput(account, query.media),
        ...answerTo(chat, query.reply_to),
      }),
    ]);
  },
  "messages.uploadMedia": (account, { media }) => mediaOfInput(account, media),
  "messages.sendMultiMedia": (account, query) => {
    const chat = openFor(account, query.peer);
    const albumId = account.nextNumber();
    const messages = query.multi_media.map(({ random_id, message, entities, media }) =>
      place(account, chat, random_id, {
        text: message,
        entities,
        media: mediaOfInput(account, media),
        albumId,
        ...answerTo(chat, query.reply_to),
      }),
    );
    return sent(account, chat, messages);
  },
  "messages.forwardMessages": (account, query) => {
    const from = account.chatOf(query.from_peer);
    const to = openFor(account, query.to_peer);
    const messages = query.id.map((id, index) => {
      const { text, entities, media, from: author, date } = account.messageOf(from, id);
      const forwarded = { _: "messageFwdHeader", from_id: peerOf(author), date } as const;
      return place(account, to, query.random_id[index]!, {
        text,
        entities,
        media,
        forwarded: query.drop_author ? undefined : forwarded,
        ...(query.reply_to ? answerTo(to, query.reply_to) : { thread: query.top_msg_id }),
      });
    });
    return sent(account, to, messages);
  },
};

function openFor(account: TelegramAccount, peer: Read<"InputPeer">): ServerChat {
  const chat = account.chatOf(peer);
  if (chat.refusal) throw new TelegramError(chat.refusal.code, chat.refusal.text);
  return chat;
}

function answerTo(
  chat: ServerChat,
  reply: Query<"messages.sendMessage">["reply_to"],
): Pick<ServerMessage, "replyTo" | "thread"> {
  if (reply?._ !== "inputReplyToMessage") return {};
  const { reply_to_msg_id: replyTo, top_msg_id } = reply;
  return { replyTo, thread: chat.threadOf(top_msg_id ?? replyTo) };
}

/** The same message is never taken twice. */
function place(
  account: TelegramAccount,
  chat: ServerChat,
  randomId: Long,
  message: Partial<ServerMessage>,
): ServerMessage {
  if (chat.messages.some((known) => known.randomId === randomId))
    throw new TelegramError(500, "RANDOM_ID_DUPLICATE");
  return account.addMessage(chat, account.me, message.text ?? "", { ...message, randomId, date: now() });
}

function sent(
  account: TelegramAccount,
  chat: ServerChat,
  messages: readonly ServerMessage[],
): Written<"Updates"> {
  const updates = messages.flatMap((message): Written<"Update">[] => [
    { _: "updateMessageID", id: message.id, random_id: message.randomId! },
    account.recordNew(chat, message),
  ]);
  if (chat.kind === "channel" && !chat.info.isForum) {
    // Who writes has read what was there.
    chat.readInbox = Math.max(chat.readInbox, messages.at(-1)!.id);
    updates.push({
      _: "updateReadChannelInbox",
      channel_id: chat.id,
      max_id: chat.readInbox,
      still_unread_count: 0,
      pts: chat.pts,
    });
  }
  return account.updates(...updates);
}
