import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageReaction } from "../../../records/MessageReaction.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { allTold } from "../../../tdlib/choices/allTold.ts";
import { PendingChoices } from "../../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { isSameEmoji } from "./availableReactions.ts";
import { giveReaction, takeReactionBack } from "./reactionRequests.ts";

/** An emoji, or the number of a custom one. */
type ReactionName = string;

/** Of each message all reactions that the user wants to have there, until Telegram knows it. */
export const ownReactions = perAccount((td: TdAccount, chat_id: number) => {
  const present = async (id: number) => {
    const message = TDParse.message(await td.query({ "@type": "getMessage", chat_id, message_id: id }));
    return namesOfOwn(message?.reactions ?? []);
  };
  const tell = async (id: number, wanted: readonly ReactionName[]) => {
    const before = await present(id);
    for (const name of wanted) if (!hasName(before, name)) await giveReaction(td, chat_id, id, typeOf(name));
    // A new one may have taken the place of another.
    for (const name of await present(id))
      if (!hasName(wanted, name)) await takeReactionBack(td, chat_id, id, typeOf(name));
  };
  return new PendingChoices<Record<number, readonly ReactionName[]>>(td, `reactions/${chat_id}`, (wanted) =>
    allTold(Object.entries(wanted).map(([id, names = []]) => tell(Number(id), names))),
  );
});

/** The user's own reactions with one more, or without it. Of those who have no Premium Telegram keeps the last one. */
export function withOwn(
  reactions: readonly MessageReaction[],
  name: ReactionName,
  isGiven: boolean,
  isPremium: boolean,
): readonly ReactionName[] {
  const others = namesOfOwn(reactions).filter((other) => !isSameEmoji(other, name));
  if (!isGiven) return others;
  return isPremium ? [...others, name] : [name];
}

/** The message with the user's reactions as they want them. */
export function withReactions(message: ChatMessage, td: TdAccount, chatId: number): ChatMessage {
  const { [message.id]: wanted } = ownReactions(td, chatId).value;
  if (!wanted) return message;
  const told = message.reactions.map((reaction) => {
    const isChosen = reaction.isPaid ? reaction.isChosen : hasName(wanted, reactionName(reaction));
    return { ...reaction, isChosen, count: reaction.count + Number(isChosen) - Number(reaction.isChosen) };
  });
  const names = message.reactions.map(reactionName);
  const added = wanted.filter((name) => !hasName(names, name)).map(newReaction);
  return { ...message, reactions: [...told.filter(({ count }) => count > 0), ...added] };
}

export const reactionName = ({ emoji = "", customEmojiId }: MessageReaction): ReactionName =>
  customEmojiId === 0n ? emoji : String(customEmojiId);

/** Stars that were given can't be taken back. */
const namesOfOwn = (reactions: readonly MessageReaction[]) =>
  reactions.filter(({ isChosen, isPaid }) => isChosen && !isPaid).map(reactionName);

const hasName = (names: readonly ReactionName[], name: ReactionName) =>
  names.some((other) => isSameEmoji(other, name));

const isCustom = (name: ReactionName) => /^\d+$/.test(name);

const newReaction = (name: ReactionName): MessageReaction => ({
  ...(isCustom(name) ? { customEmojiId: BigInt(name) } : { emoji: name, customEmojiId: 0n }),
  count: 1,
  isChosen: true,
});

const typeOf = (name: ReactionName): ReactionType =>
  isCustom(name)
    ? { "@type": "reactionTypeCustomEmoji", custom_emoji_id: name }
    : { "@type": "reactionTypeEmoji", emoji: name };
