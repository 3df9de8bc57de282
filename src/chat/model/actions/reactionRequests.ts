import type { ReactionType } from "../../../../protocol/generated/td.ts";
import { orDone } from "../../../tdlib/choices/orDone.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { availableReactions, isTwofold, spelledAs } from "./availableReactions.ts";

type Td = Pick<TdAccount, "ask" | "query">;

interface Reaction {
  readonly chat_id: number;
  readonly message_id: number;
  readonly reaction_type: ReactionType;
}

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
  const reaction = { chat_id, message_id, reaction_type };
  const how = { is_big: false, update_recent_reactions: true };
  await orDone(td.query({ "@type": "addMessageReaction", ...reaction, ...how }), () =>
    isSo(td, reaction, true),
  );
}

export function takeReactionBack(
  td: Td,
  chat_id: number,
  message_id: number,
  reaction_type: ReactionType,
): Promise<void> {
  const reaction = { chat_id, message_id, reaction_type };
  return orDone(td.query({ "@type": "removeMessageReaction", ...reaction }), () => isSo(td, reaction, false));
}

/** TDLib shows what it gave up on until it has asked again: so Telegram has to say it, which it doesn't of posts. */
async function isSo(td: Td, reaction: Reaction, isGiven: boolean): Promise<boolean> {
  const request = { "@type": "getMessageAddedReactions", ...reaction, offset: "", limit: 100 } as const;
  const { reactions, next_offset } = await td.query(request);
  const isFound = reactions.some(({ is_outgoing }) => is_outgoing);
  return isGiven ? isFound : !isFound && next_offset === "";
}

async function spelling(td: Td, chatId: number, messageId: number, emoji: string): Promise<string> {
  if (!isTwofold(emoji)) return emoji;
  // Whether the user may give it was known before.
  const available = await availableReactions(td, chatId, messageId, true);
  return (available && spelledAs(emoji, available)) ?? emoji;
}
