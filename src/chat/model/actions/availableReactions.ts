import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

export interface AvailableReactions {
  readonly types: readonly ReactionType[];
  /** Any custom emoji will do, too: only for Premium users. */
  readonly allowsCustom: boolean;
}

/** What the user can react with to a message, the most used first; undefined when TDLib can't tell. */
export async function availableReactions(
  td: Pick<TdAccount, "ask">,
  chat_id: number,
  message_id: number,
  isPremium = false,
): Promise<AvailableReactions | undefined> {
  const message = { chat_id, message_id, row_size: 25 };
  const available = await td.ask({ "@type": "getMessageAvailableReactions", ...message });
  if (!available) return undefined;
  const { top_reactions, recent_reactions, popular_reactions, allow_custom_emoji } = available;
  const types = [...top_reactions, ...recent_reactions, ...popular_reactions].flatMap(
    ({ type, needs_premium }) =>
      (needs_premium && !isPremium) || type["@type"] === "reactionTypePaid" ? [] : [type],
  );
  return { types, allowsCustom: allow_custom_emoji && isPremium };
}

const colourMark = "\ufe0f";

/** Whether two emoji are the same for Telegram, which knows some only without the mark that asks for their colours. */
export const isSameEmoji = (a: string, b: string) =>
  a.replaceAll(colourMark, "") === b.replaceAll(colourMark, "");

/** Whether Telegram may know the emoji by another spelling. */
export const isTwofold = (emoji: string) => emoji.includes(colourMark);

/** Telegram's own spelling of an emoji among the reactions. */
export function spelledAs(emoji: string, { types }: Pick<AvailableReactions, "types">): string | undefined {
  const known = types.find((type) => type["@type"] === "reactionTypeEmoji" && isSameEmoji(type.emoji, emoji));
  return known?.["@type"] === "reactionTypeEmoji" ? known.emoji : undefined;
}
