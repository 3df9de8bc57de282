import { TelegramError } from "../line/TelegramSession.ts";
import type { Long, Query, Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { entitiesOfInput } from "../world/entitiesOfInput.ts";
import { previewOf } from "../world/previewOf.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { isInside } from "../world/ServerMember.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { peerOf } from "../world/tlPeer.ts";
import { mediaOfInput } from "./files.ts";
import type { Methods } from "./Methods.ts";
import { pollOfInput } from "./polls.ts";
import { keepDraft, readMark } from "./reading.ts";
import { refuseSending } from "./refuseSending.ts";
import { authorIn } from "./senders.ts";

/** What the account's user sends. */
export const sending: Methods = {
  "messages.sendMessage": (account, query) => {
    const chat = account.chatOf(query.peer);
    const message = place(account, chat, query.random_id, {
      text: query.message,
      entities: entitiesOfInput(account, query.entities),
      media: query.no_webpage ? undefined : previewOf(account, query.message),
      ...placeFor(account, chat, query),
    });
    if (query.clear_draft) keepDraft(account, chat, message.thread);
    if (chat.kind === "channel" || chat === account.savedMessages || message.schedule)
      return sent(account, chat, [message]);
    const { pts } = account.recordNew(chat, message) as { pts: number };
    return {
      _: "updateShortSentMessage",
      out: true,
      id: message.id,
      pts,
      pts_count: 1,
      date: message.date,
      media: message.media,
      entities: message.entities?.length ? message.entities : undefined,
    };
  },
  "messages.sendMedia": (account, query) => {
    const chat = account.chatOf(query.peer);
    return sent(account, chat, [
      place(account, chat, query.random_id, {
        text: query.message,
        entities: entitiesOfInput(account, query.entities),
        ...contentOfInput(account, query.media),
        ...placeFor(account, chat, query),
      }),
    ]);
  },
  "messages.uploadMedia": (account, { media }) => {
    const uploaded = mediaOfInput(account, media);
    account.uploadedMedia.push(uploaded);
    return uploaded;
  },
  "messages.sendMultiMedia": (account, query) => {
    const chat = account.chatOf(query.peer);
    const albumId = account.nextNumber();
    const messages = query.multi_media.map(({ random_id, message, entities, media }) =>
      place(account, chat, random_id, {
        text: message,
        entities: entitiesOfInput(account, entities),
        media: mediaOfInput(account, media),
        albumId,
        ...placeFor(account, chat, query),
      }),
    );
    return sent(account, chat, messages);
  },
  "messages.forwardMessages": (account, query) => {
    const from = account.chatOf(query.from_peer);
    const to = account.chatOf(query.to_peer);
    if (!query.id.some((id) => from.find(id))) throw new TelegramError(400, "MESSAGE_ID_INVALID");
    const albums = new Map<Long, Long>();
    const messages = query.id.flatMap((id, index) => {
      const original = from.find(id);
      // What is deleted is left out without a word.
      if (!original) return [];
      const { media, poll, albumId } = original;
      if (albumId && !albums.has(albumId)) albums.set(albumId, account.nextNumber());
      const isWithoutCaption = query.drop_media_captions && media && !isPreview(media);
      const forwarded = forwardHeader(from, original, to === account.savedMessages);
      return place(account, to, query.random_id[index]!, {
        text: isWithoutCaption ? "" : original.text,
        entities: isWithoutCaption ? undefined : original.entities,
        media,
        poll,
        albumId: albumId && albums.get(albumId),
        forwarded: query.drop_author ? undefined : forwarded,
        ...placeFor(account, to, query),
      });
    });
    return sent(account, to, messages);
  },
};

const isPreview = ({ _ }: Written<"MessageMedia">) => _ === "messageMediaWebPage";

/** Whoever passes it on, it names who wrote it first. In "Saved Messages" it leads to where it was. */
function forwardHeader(
  chat: ServerChat,
  { id, from, date, signature, forwarded }: ServerMessage,
  isSaved: boolean,
): Written<"MessageFwdHeader"> {
  const post = chat.isBroadcast ? { channel_post: id, post_author: signature } : {};
  const saved = isSaved ? { saved_from_peer: chat.peer, saved_from_msg_id: id } : {};
  return { ...(forwarded ?? { _: "messageFwdHeader", from_id: peerOf(from), date, ...post }), ...saved };
}

const contentOfInput = (account: TelegramAccount, media: Read<"InputMedia">): Partial<ServerMessage> =>
  media._ === "inputMediaPoll"
    ? { poll: pollOfInput(account, media) }
    : { media: mediaOfInput(account, media) };

/** Who is said to write it, what it answers, the topic that it goes to, and its date if it is to wait. */
function placeFor(
  account: TelegramAccount,
  chat: ServerChat,
  {
    reply_to,
    top_msg_id,
    schedule_date: date,
    send_as,
  }: Pick<Query<"messages.forwardMessages">, "reply_to" | "top_msg_id" | "schedule_date" | "send_as">,
): Partial<ServerMessage> {
  if (reply_to?._ === "inputReplyToStory") return { story: reply_to.story_id };
  const author = authorIn(account, chat, send_as);
  const answer = reply_to?._ === "inputReplyToMessage" ? reply_to : undefined;
  const replyTo = answer?.reply_to_msg_id;
  const topic = answer?.top_msg_id ?? top_msg_id;
  if (chat.info.isForum && topic && !chat.topics.has(topic)) throw new TelegramError(400, "TOPIC_DELETED");
  const place = topic ?? replyTo;
  const thread = place && chat.threadOf(place);
  const when = date ? ({ date, schedule: "waits for its date" } as const) : {};
  return { ...author, replyTo, thread, ...when };
}

/** Puts what the user sends into a chat. The same message is never taken twice, also if it was deleted since. */
export function place(
  account: TelegramAccount,
  chat: ServerChat,
  randomId: Long,
  message: Partial<ServerMessage>,
): ServerMessage {
  if (account.takenIds.has(randomId)) throw new TelegramError(500, "RANDOM_ID_DUPLICATE");
  refuseSending(chat, message);
  account.takenIds.add(randomId);
  return account.addMessage(chat, account.me, message.text ?? "", { ...message, randomId });
}

/** Tells of it as an answer. */
export function sent(
  account: TelegramAccount,
  chat: ServerChat,
  messages: readonly ServerMessage[],
): Written<"Updates"> {
  const updates = messages.flatMap((message): Written<"Update">[] => [
    { _: "updateMessageID", id: message.id, random_id: message.randomId! },
    message.schedule
      ? { _: "updateNewScheduledMessage", message: tlMessage(chat, message, account.me) }
      : account.recordNew(chat, message),
    ...(message.copy && isInside(message.copy.chat.own)
      ? [account.recordNew(message.copy.chat, message.copy.message)]
      : []),
  ]);
  if (chat.kind === "channel" && !chat.info.isForum && !messages[0]!.schedule) {
    // Who writes has read what was there.
    chat.readTo(messages.at(-1)!.id);
    account.neighbours?.read(account, chat);
    updates.push(readMark(account, chat));
  }
  return account.updates(...updates);
}
