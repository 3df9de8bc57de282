/*
 * Builds the protocol objects that the world's histories are made of: senders, messages,
 * reactions, interaction info and replies. The functions are pure and share no state; callers
 * supply ids and dates and get a complete object with its type tag.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";

export const fromUser = (user_id: number): td.MessageSender => ({ "@type": "messageSenderUser", user_id });
export const fromChat = (chat_id: number): td.MessageSender => ({ "@type": "messageSenderChat", chat_id });

/**
 * Names what no default could supply; all other message fields are optional.
 */
type Fields = Pick<td.message, "id" | "chat_id" | "sender_id" | "date" | "content"> & Partial<td.message>;

/**
 * The caller's fields are spread last, so they override the two defaults.
 */
export const message = (fields: Fields): td.message =>
  make<td.message>({
    "@type": "message",
    can_be_saved: true,
    has_timestamped_media: true,
    ...fields,
  });

/** The server writes emoji of reactions without the mark that asks for their coloured form. */
const asReaction = (emoji: string) => emoji.replaceAll("\ufe0f", "");

export function reactions(
  list: readonly (readonly [emoji: string, count: number])[],
  chosen: readonly string[] = [],
  recent: readonly number[] = [],
): td.messageReactions {
  // Recent senders are named for totals up to 3, from a window that moves by one per reaction:
  // with recent 10, 20, 30 and totals 2 and 1, the first gets 10 and 20, the second 20. The chosen
  // test uses the emoji as passed in, before its mark is removed, so both lists must spell it
  // alike.
  return {
    "@type": "messageReactions",
    reactions: list.map(([emoji, total_count], index) => ({
      "@type": "messageReaction",
      type: { "@type": "reactionTypeEmoji", emoji: asReaction(emoji) },
      total_count,
      is_chosen: chosen.includes(emoji),
      recent_sender_ids: total_count <= 3 ? recent.slice(index, index + total_count).map(fromUser) : [],
    })),
    are_tags: false,
    paid_reactors: [],
    can_get_added_reactions: recent.length > 0,
  };
}

export const interaction = (fields: Partial<td.messageInteractionInfo>): td.messageInteractionInfo =>
  make<td.messageInteractionInfo>({ "@type": "messageInteractionInfo", ...fields });

export const replyTo = (
  chat_id: number,
  message_id: number,
  quote?: td.textQuote,
): td.messageReplyToMessage =>
  make<td.messageReplyToMessage>({ "@type": "messageReplyToMessage", chat_id, message_id, quote });
