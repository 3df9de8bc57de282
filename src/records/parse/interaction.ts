/*
 * Reads views, comments and reactions from TDLib's interaction info. One path takes the reactions
 * of a whole message, the other merges newer info into a message already held; both end in
 * reactionsOf, so reactions have the same form either way.
 */
import type * as td from "../../../protocol/generated/td.ts";
import { emptyList } from "../../base/emptyList.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { ChatMessage } from "../ChatMessage.ts";
import type { MessageReaction } from "../MessageReaction.ts";
import { senderId } from "../senderId.ts";
import { readText } from "./readText.ts";

export function reactionsFrom(message: td.message): readonly MessageReaction[] {
  return reactionsOf(TdJson.obj(message, "interaction_info"));
}

/**
 * The list sits in an object of the same name, hence the two lookups. Without it the shared
 * emptyList is returned, not a new array.
 */
export function reactionsOf(info: td.messageInteractionInfo | undefined): readonly MessageReaction[] {
  return (
    TdJson.objects(TdJson.obj(info, "reactions"), "reactions")?.map((reaction) =>
      messageReaction(reaction),
    ) ?? emptyList
  );
}

function messageReaction(reaction: td.messageReaction): MessageReaction {
  const type = TdJson.obj(reaction, "type");
  const senders = TdJson.objects(reaction, "recent_sender_ids");
  const isPaid = type?.["@type"] === "reactionTypePaid";
  // The keys isPaid and senderIds are left out when they don't apply. A custom emoji has no emoji
  // text but a nonzero id; other kinds have 0n there.
  return {
    emoji: type?.["@type"] === "reactionTypeEmoji" ? readText(type, "emoji") : isPaid ? "⭐" : undefined,
    ...(isPaid && { isPaid }),
    customEmojiId:
      (type?.["@type"] === "reactionTypeCustomEmoji" && TdJson.int64(type, "custom_emoji_id")) || 0n,
    count: TdJson.integer(reaction, "total_count") ?? 0,
    isChosen: TdJson.boolean(reaction, "is_chosen") ?? false,
    ...(senders?.length && { senderIds: senders.map(senderId) }),
  };
}

/** The message with newer views, comments and reactions. A comment thread once known stays. */
export function applyInteractionInfo(
  message: ChatMessage,
  info: td.messageInteractionInfo | undefined,
): ChatMessage {
  if (!info) return message;
  const replies = TdJson.obj(info, "reply_info");
  // Numbers that the info lacks keep their old value: with 5 comments and no reply_info it stays
  // at 5. Reactions are replaced as a whole, so info without any clears them.
  return {
    ...message,
    viewCount: TdJson.integer(info, "view_count") ?? message.viewCount,
    hasCommentThread: message.hasCommentThread || replies !== undefined,
    commentCount: TdJson.integer(replies, "reply_count") ?? message.commentCount,
    lastCommentMessageId: TdJson.integer(replies, "last_message_id") ?? message.lastCommentMessageId,
    reactions: reactionsOf(info),
  };
}
