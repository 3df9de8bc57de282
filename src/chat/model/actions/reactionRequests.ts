import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

type Td = Pick<TdAccount, "ask" | "query">;

const colourMark = "\ufe0f";

/** Whether two emoji are the same for Telegram, which knows some only without the mark that asks for their colours. */
export const isSameEmoji = (a: string, b: string) =>
  a.replaceAll(colourMark, "") === b.replaceAll(colourMark, "");

export async function giveReaction(
  td: Td,
  chat_id: number,
  message_id: number,
  type: ReactionType,
): Promise<void> {
  const reaction_type =
    type["@type"] === "reactionTypeEmoji"
      ? { ...type, emoji: await spelling(td, chat_id, message_id, type.emoji) }
      : type;
  const where = { chat_id, message_id, reaction_type };
  await td.query({ "@type": "addMessageReaction", ...where, is_big: false, update_recent_reactions: true });
}

export async function takeReactionBack(
  td: Td,
  chat_id: number,
  message_id: number,
  reaction_type: ReactionType,
): Promise<void> {
  await td.query({ "@type": "removeMessageReaction", chat_id, message_id, reaction_type });
}

async function spelling(td: Td, chat_id: number, message_id: number, emoji: string): Promise<string> {
  if (!emoji.includes(colourMark)) return emoji;
  const message = { chat_id, message_id, row_size: 25 };
  const available = await td.ask({ "@type": "getMessageAvailableReactions", ...message });
  const { top_reactions = [], recent_reactions = [], popular_reactions = [] } = available ?? {};
  const known = [...top_reactions, ...recent_reactions, ...popular_reactions].flatMap(({ type }) =>
    type["@type"] === "reactionTypeEmoji" ? [type.emoji] : [],
  );
  return known.find((one) => isSameEmoji(one, emoji)) ?? emoji;
}
