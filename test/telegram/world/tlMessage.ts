import type { Written } from "../scheme/Tl.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerMessage } from "./ServerMessage.ts";
import { now } from "./time.ts";

export function peerOf(id: number): Written<"Peer"> {
  return id > 0 ? { _: "peerUser", user_id: id } : { _: "peerChannel", channel_id: -id };
}

/** A message as the account of this user gets it. */
export function tlMessage(chat: ServerChat, message: ServerMessage, me: number): Written<"Message"> {
  const isSaved = chat.kind === "user" && chat.id === me;
  const common = {
    id: message.id,
    out: message.from === me && !isSaved,
    post: chat.isBroadcast,
    mentioned: message.mentionsMe,
    from_id: chat.isBroadcast ? undefined : peerOf(message.from),
    peer_id: chat.peer,
    date: message.date,
  };
  if (message.action) return { _: "messageService", ...common, action: message.action };
  return {
    _: "message",
    ...common,
    message: message.text,
    media: message.media,
    entities: message.entities?.length ? message.entities : undefined,
    reply_to: replyHeader(chat, message),
    edit_date: message.edited,
    grouped_id: message.albumId,
    views: chat.isBroadcast ? 7 : undefined,
    forwards: chat.isBroadcast ? 1 : undefined,
    pinned: message.isPinned,
    saved_peer_id: isSaved ? peerOf(me) : undefined,
    fwd_from: message.forwarded,
    reactions: message.reactions.size > 0 ? tlReactions(message, me) : undefined,
  };
}

function replyHeader(
  chat: ServerChat,
  { replyTo, thread }: ServerMessage,
): Written<"MessageReplyHeader"> | undefined {
  if (!replyTo && !thread) return undefined;
  return {
    _: "messageReplyHeader",
    forum_topic: Boolean(thread && chat.info.isForum),
    reply_to_msg_id: replyTo ?? thread,
    reply_to_top_id: replyTo && thread !== replyTo ? thread : undefined,
  };
}

export function tlReactions({ reactions }: ServerMessage, me: number): Written<"MessageReactions"> {
  const counts = new Map<string, { count: number; isMine: boolean }>();
  for (const [who, emoji] of reactions) {
    for (const one of emoji) {
      const { count, isMine } = counts.get(one) ?? { count: 0, isMine: false };
      counts.set(one, { count: count + 1, isMine: isMine || who === me });
    }
  }
  const reactionOf = (emoticon: string) => ({ _: "reactionEmoji", emoticon }) as const;
  return {
    _: "messageReactions",
    can_see_list: true,
    results: [...counts].map(([emoji, { count, isMine }]) => ({
      _: "reactionCount",
      reaction: reactionOf(emoji),
      count,
      chosen_order: isMine ? 1 : undefined,
    })),
    recent_reactions: [...reactions].flatMap(([who, emoji]) =>
      emoji.map((one) => ({
        _: "messagePeerReaction" as const,
        peer_id: peerOf(who),
        date: now(),
        my: who === me,
        reaction: reactionOf(one),
      })),
    ),
  };
}
