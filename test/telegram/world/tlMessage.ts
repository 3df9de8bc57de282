import type { Written } from "../scheme/Tl.ts";
import type { ServerChat } from "./ServerChat.ts";
import { isBy, type ServerMessage } from "./ServerMessage.ts";
import { type ServerPoll, tlPollResults } from "./ServerPoll.ts";
import { peerOf } from "./tlPeer.ts";

/** A message as the account of this user gets it. */
export function tlMessage(chat: ServerChat, message: ServerMessage, me: number): Written<"Message"> {
  const isSaved = chat.kind === "user" && chat.id === me;
  const common = {
    id: message.id,
    out: isBy(message, me) && !isSaved,
    post: chat.isBroadcast,
    mentioned: message.mentionsMe,
    silent: message.isSilent,
    from_id: chat.isBroadcast ? undefined : peerOf(message.from),
    peer_id: chat.peer,
    date: message.date,
    reply_to: replyHeader(chat, message, me),
  };
  if (message.action) return { _: "messageService", ...common, action: message.action };
  return {
    _: "message",
    ...common,
    message: message.text,
    media_unread: (isRecording(message.media) || message.mentionsMe) && !message.isOpened,
    media: message.poll ? tlPoll(message.poll, me) : message.media,
    from_scheduled: Boolean(message.schedule),
    reply_markup: message.keyboard,
    via_bot_id: message.via,
    entities: message.entities?.length ? message.entities : undefined,
    edit_date: message.edited,
    grouped_id: message.albumId,
    post_author: message.signature,
    from_rank: chat.members.get(message.from)?.rank,
    views: chat.isBroadcast ? 7 : undefined,
    forwards: chat.isBroadcast ? 1 : undefined,
    pinned: message.isPinned,
    saved_peer_id: isSaved ? peerOf(me) : undefined,
    fwd_from: message.forwarded,
    reactions: message.reactions.size > 0 ? tlReactions(message, me) : undefined,
    replies: tlReplies(chat, message),
    rich_message: message.post && beginningOf(message.post),
  };
}

/** Whoever wants more of a post than so many blocks has to ask for it. */
const mostBlocks = 50;

function beginningOf(post: Written<"RichMessage">): Written<"RichMessage"> {
  const { blocks = [] } = post;
  return blocks.length > mostBlocks ? { ...post, part: true, blocks: blocks.slice(0, mostBlocks) } : post;
}

const isRecording = (media: Written<"MessageMedia"> | undefined) =>
  media?._ === "messageMediaDocument" && Boolean(media.voice || media.round);

const tlPoll = (poll: ServerPoll, me: number): Written<"MessageMedia"> => ({
  _: "messageMediaPoll",
  poll: poll.poll,
  results: tlPollResults(poll, me),
});

/** How much is below a post or a message of a group; topics have no threads in them. */
export function tlReplies(chat: ServerChat, message: ServerMessage): Written<"MessageReplies"> | undefined {
  if (message.action || chat.info.isForum || (chat.isBroadcast && !message.copy)) return undefined;
  if (chat.kind !== "channel") return undefined;
  const { chat: group, message: first } = message.copy ?? { chat, message };
  const answers = group.thread(first.id).slice(1);
  const isOfPost = message.copy ?? message.forwarded?.saved_from_msg_id;
  if (answers.length === 0 && !isOfPost) return undefined;
  const writers = [...new Set(answers.map(({ from }) => from).reverse())];
  return {
    _: "messageReplies",
    comments: chat.isBroadcast,
    channel_id: chat.isBroadcast ? group.id : undefined,
    replies: answers.length,
    replies_pts: group.pts,
    recent_repliers: chat.isBroadcast ? writers.slice(0, 3).map(peerOf) : undefined,
    max_id: answers.at(-1)?.id,
    read_max_id: first.readThread,
  };
}

/** What a message answers: with nothing else, what its thread began with. */
export const answeredBy = (message: ServerMessage | undefined): number | undefined =>
  message?.replyTo ?? message?.thread;

function replyHeader(
  chat: ServerChat,
  message: ServerMessage,
  me: number,
): Written<"MessageReplyHeader"> | undefined {
  const { story } = message;
  if (story)
    return {
      _: "messageReplyStoryHeader",
      peer: isBy(message, me) ? chat.peer : peerOf(me),
      story_id: story,
    };
  const answered = answeredBy(message);
  if (!answered && !message.answered) return undefined;
  const { thread } = message;
  return {
    _: "messageReplyHeader",
    forum_topic: thread !== undefined && chat.info.isForum && chat.topics.has(thread),
    reply_to_msg_id: answered,
    // Only bots' topics are always named.
    reply_to_top_id: thread === answered && chat.kind === "channel" ? undefined : thread,
    ...message.answered,
  };
}

export function tlReactions({ date, reactions }: ServerMessage, me: number): Written<"MessageReactions"> {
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
        date,
        my: who === me,
        reaction: reactionOf(one),
      })),
    ),
  };
}
