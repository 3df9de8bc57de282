import type { ReactionType$Input } from "../../protocol/generated/td.ts";

export interface MessageReaction {
  readonly emoji?: string;
  /** 0 for every reaction that isn't a custom emoji. */
  readonly customEmojiId: bigint;
  /** Given with Stars, for all to see; `emoji` is a star then. */
  readonly isPaid?: boolean;
  readonly count: number;
  readonly isChosen: boolean;
  /** Some of those who gave it; absent where Telegram doesn't tell. */
  readonly senderIds?: readonly number[];
}

export const MessageReaction = {
  /** The reaction as TDLib's requests take it. */
  type: (reaction: MessageReaction): ReactionType$Input =>
    reaction.customEmojiId === 0n
      ? { "@type": "reactionTypeEmoji", emoji: reaction.emoji }
      : { "@type": "reactionTypeCustomEmoji", custom_emoji_id: reaction.customEmojiId.toString() },
};
