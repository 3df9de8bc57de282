/*
 * Adds and removes message reactions and lists who reacted. Reactions are compared by a text key,
 * which keyOf makes from a type and typeOf turns back into one. Changes go through react, which
 * builds new interaction info, stores the message with it and emits the update. Only counts and a
 * few recent senders are stored, so the full list of people is worked out from the chat's members
 * on request.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { chance, seedOf } from "../core/random.ts";
import { local, ok, type Received, refuse, server } from "../core/requests.ts";
import type { Chat } from "../state/Chat.ts";
import { fromUser, interaction, reactions } from "../world/message.ts";
import { messageIn } from "./history.ts";

/** Reactions that everybody has, as the server writes them. */
const emojiReactions = [
  "❤",
  "👍",
  "👎",
  "🔥",
  "🥰",
  "👏",
  "😁",
  "🤔",
  "🤯",
  "😱",
  "😢",
  "🎉",
  "🤩",
  "🙏",
  "👌",
  "🕊",
  "😍",
  "💯",
  "🤣",
  "⚡",
  "🍌",
  "🏆",
  "💔",
  "😐",
  "🍓",
  "🍾",
  "💋",
  "😈",
  "😴",
  "😭",
  "🤓",
  "👻",
  "👀",
  "🎃",
  "😇",
  "🤝",
  "✍",
  "🤗",
  "🎅",
  "🎄",
  "☃",
  "🆒",
  "💘",
  "🦄",
  "😘",
  "😎",
];

type Reaction = Received<td.ReactionType$Input> | td.ReactionType | undefined;

/**
 * An emoji is its own key, custom emoji 123 becomes "custom:123", and whatever else comes in,
 * undefined included, becomes "paid". A change here needs the same change in typeOf.
 */
const keyOf = (type: Reaction): string => {
  if (type?.["@type"] === "reactionTypeEmoji") return type.emoji;
  return type?.["@type"] === "reactionTypeCustomEmoji" ? `custom:${type.custom_emoji_id}` : "paid";
};

const typeOf = (key: string): td.ReactionType => {
  if (key === "paid") return { "@type": "reactionTypePaid" };
  if (!key.startsWith("custom:")) return { "@type": "reactionTypeEmoji", emoji: key };
  return { "@type": "reactionTypeCustomEmoji", custom_emoji_id: key.slice("custom:".length) };
};

const available = (key: string): td.availableReaction => ({
  "@type": "availableReaction",
  type: typeOf(key),
  needs_premium: false,
});

/** Changes one reaction of a message; `by` is whose it is. */
export function react(
  account: Account,
  chat: Chat,
  id: number,
  key: string,
  by: number,
  isAdded: boolean,
): void {
  const message = messageIn(chat, id);
  const isMine = by === account.world.users.me;
  const info = message.interaction_info ?? interaction({});
  const all = info.reactions ?? reactions([]);
  const old = all.reactions.find(({ type }) => keyOf(type) === key);
  // Repeating one's own choice must not count twice, and removing what wasn't chosen must not
  // lower the count. The check covers the user alone: each call for somebody else changes the
  // count.
  if (isMine && (old?.is_chosen ?? false) === isAdded) return;
  const sender = fromUser(by);
  // The sender is taken out first, so that adding puts them at the front without a duplicate and
  // removing leaves them out.
  const others = (old?.recent_sender_ids ?? []).filter(
    (other) => JSON.stringify(other) !== JSON.stringify(sender),
  );
  // A channel never tells who reacted.
  const isTold = !message.is_channel_post;
  // Adding to a count of 3 gives 4, and removing from 1 gives 0, which drops the reaction from the
  // list below. At most three recent senders are kept after an addition, the latest first.
  const next: td.messageReaction = {
    "@type": "messageReaction",
    type: typeOf(key),
    total_count: (old?.total_count ?? 0) + (isAdded ? 1 : -1),
    is_chosen: isMine ? isAdded : (old?.is_chosen ?? false),
    used_sender_id: isMine && isAdded ? sender : undefined,
    recent_sender_ids: isAdded && isTold ? [sender, ...others].slice(0, 3) : others,
  };
  const rest = all.reactions.filter((reaction) => reaction !== old);
  const list = next.total_count > 0 ? [...rest, next] : rest;
  // Sorting in place is fine here, since list is a new array in both cases and the stored message
  // keeps its own. Counts of 5 and 3 with a changed one of 4 become 5, 4, 3.
  list.sort((a, b) => b.total_count - a.total_count);
  const interaction_info = {
    ...info,
    reactions: { ...all, reactions: list, can_get_added_reactions: chat.id < 0 && isTold },
  };
  chat.messages.put({ ...message, interaction_info });
  account.emit({
    "@type": "updateMessageInteractionInfo",
    chat_id: chat.id,
    message_id: id,
    interaction_info,
  });
}

export const reactionRequests = {
  ...local({
    getMessageAvailableReactions(account, { row_size }) {
      const isPremium = account.world.me.is_premium;
      // A row has at least 5 reactions. A row_size of 8 puts the first 8 into the top and the rest
      // into the popular ones, so none is in both.
      const row = Math.max(5, row_size);
      return {
        "@type": "availableReactions",
        top_reactions: emojiReactions.slice(0, row).map(available),
        recent_reactions: [],
        popular_reactions: emojiReactions.slice(row).map(available),
        allow_custom_emoji: isPremium,
        are_tags: false,
      };
    },
  }),

  ...server({
    addMessageReaction(account, { chat_id, message_id, reaction_type }) {
      const chat = account.world.chats.get(chat_id);
      const key = keyOf(reaction_type);
      // A custom emoji is accepted without a lookup. A paid reaction, or none at all, has the key
      // "paid", which isn't in the list, and is refused.
      const isKnown = reaction_type?.["@type"] === "reactionTypeCustomEmoji" || emojiReactions.includes(key);
      if (!isKnown) refuse(400, "The reaction isn't available for the message");
      const chosen = messageIn(chat, message_id).interaction_info?.reactions?.reactions.filter(
        (one) => one.is_chosen,
      );
      // Without Premium a message has one reaction of the user, so the other chosen ones go first.
      // The same one is left alone, and react then finds nothing to do.
      if (!account.world.me.is_premium) {
        for (const { type } of chosen ?? []) {
          if (keyOf(type) !== key)
            react(account, chat, message_id, keyOf(type), account.world.users.me, false);
        }
      }
      react(account, chat, message_id, key, account.world.users.me, true);
      return ok;
    },

    removeMessageReaction(account, { chat_id, message_id, reaction_type }) {
      const chat = account.world.chats.get(chat_id);
      react(account, chat, message_id, keyOf(reaction_type), account.world.users.me, false);
      return ok;
    },

    getMessageAddedReactions(account, { chat_id, message_id, reaction_type, offset, limit }) {
      const { world } = account;
      const chat = world.chats.get(chat_id);
      const message = messageIn(chat, message_id);
      const wanted = reaction_type && keyOf(reaction_type);
      // The user is left out here, because their own reaction is known from is_chosen and is put
      // in front further down.
      const people = chat.members.list.flatMap(({ member_id }) =>
        member_id["@type"] === "messageSenderUser" && member_id.user_id !== world.users.me
          ? [member_id.user_id]
          : [],
      );
      const all = (message.interaction_info?.reactions?.reactions ?? [])
        .filter(({ type }) => !wanted || keyOf(type) === wanted)
        .flatMap(({ type, total_count, is_chosen }) => {
          // The reaction's key and the message id pick the place in the member list to start from,
          // so that different reactions need not show the same people.
          const start = Math.floor(chance(seedOf(keyOf(type)), message_id) * people.length);
          // The length is capped by the number of people, so nobody is named twice for one
          // reaction. With a count of 5 that includes the user, 3 other people and a start of 2,
          // the indexes are 2, 0, 1. With no people the length is 0 and the remainder is never
          // computed.
          const ids = Array.from(
            { length: Math.min(total_count - Number(is_chosen), people.length) },
            (_, index) => people[(start + index) % people.length] as number,
          );
          if (is_chosen) ids.unshift(world.users.me);
          return ids.map(
            (id, index): td.addedReaction => ({
              "@type": "addedReaction",
              type,
              sender_id: fromUser(id),
              is_outgoing: id === world.users.me,
              date: message.date + 60 * (index + 1),
            }),
          );
        });
      // The offset is a position in the list written as text, and one that isn't a number starts
      // at 0. Of 5 entries with a limit of 2, offset "2" gives the third and fourth and "4" as the
      // next offset.
      const start = Number(offset) || 0;
      const end = start + limit;
      return {
        "@type": "addedReactions",
        total_count: all.length,
        reactions: all.slice(start, end),
        next_offset: end < all.length ? String(end) : "",
      };
    },
  }),
};
