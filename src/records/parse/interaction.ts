import { emptyList } from "../../base/emptyList.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ChatMessage } from "../ChatMessage.ts";
import type { MessageReaction } from "../MessageReaction.ts";
import { readText, readType } from "./readText.ts";

/** The reactions of a TDLib `message`. */
export function reactionsFrom(message: TdObject): readonly MessageReaction[] {
  return reactionsOf(TdJson.obj(message, "interaction_info"));
}

export function reactionsOf(info: TdObject | undefined): readonly MessageReaction[] {
  const reactions = info && TdJson.obj(info, "reactions");
  return (reactions && TdJson.objects(reactions, "reactions")?.map(messageReaction)) ?? emptyList;
}

function messageReaction(reaction: TdObject): MessageReaction {
  const type = TdJson.obj(reaction, "type") ?? {};
  const kind = readType(type);
  return {
    emoji: kind === "reactionTypeEmoji" ? readText(type, "emoji") : undefined,
    customEmojiId: (kind === "reactionTypeCustomEmoji" && TdJson.int64(type, "custom_emoji_id")) || 0n,
    count: TdJson.integer(reaction, "total_count") ?? 0,
    isChosen: TdJson.boolean(reaction, "is_chosen") ?? false,
  };
}

/** The message with newer views, comments and reactions. A comment thread once known stays. */
export function applyInteractionInfo(message: ChatMessage, info: TdObject | undefined): ChatMessage {
  if (!info) return message;
  const replies = TdJson.obj(info, "reply_info");
  return {
    ...message,
    viewCount: TdJson.integer(info, "view_count") ?? message.viewCount,
    hasCommentThread: message.hasCommentThread || replies !== undefined,
    commentCount: commentCount(replies) ?? message.commentCount,
    lastCommentMessageId:
      (replies && TdJson.integer(replies, "last_message_id")) ?? message.lastCommentMessageId,
    reactions: reactionsOf(info),
  };
}

export function commentCount(replies: TdObject | undefined): number | undefined {
  return replies && (TdJson.integer(replies, "reply_count") ?? TdJson.integer(replies, "comment_count"));
}
