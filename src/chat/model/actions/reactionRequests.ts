import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { availableReactions, isTwofold, spelledAs } from "./availableReactions.ts";

type Td = Pick<TdAccount, "ask" | "query">;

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

async function spelling(td: Td, chatId: number, messageId: number, emoji: string): Promise<string> {
  if (!isTwofold(emoji)) return emoji;
  // Whether the user may give it was known before.
  const available = await availableReactions(td, chatId, messageId, true);
  return (available && spelledAs(emoji, available)) ?? emoji;
}
