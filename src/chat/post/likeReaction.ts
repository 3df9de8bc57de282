import type { ReactionType } from "../../../protocol/generated/td.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { availableReactions } from "../model/actions/availableReactions.ts";

const heart = "❤";

/** Undefined where nothing can be given. */
type Like = ReactionType | undefined;

/** By channel. */
const known = perAccount((_: TdAccount) => new Map<number, Promise<Like>>());

/** The reaction that says in a channel that one likes a post. Channels choose which they allow. */
export function likeReaction(td: TdAccount, chatId: number, messageId: number): Promise<Like> {
  const ofAccount = known(td);
  const like = ofAccount.get(chatId) ?? askForLike(td, chatId, messageId, () => ofAccount.delete(chatId));
  ofAccount.set(chatId, like);
  return like;
}

/** The channel has changed its mind: the next one who wants to know asks again. */
export function forgetLikeReaction(td: TdAccount, chatId: number): void {
  known(td).delete(chatId);
}

async function askForLike(
  td: TdAccount,
  chatId: number,
  messageId: number,
  onFailure: () => void,
): Promise<Like> {
  const available = await availableReactions(td, chatId, messageId);
  if (!available) {
    onFailure();
    return { "@type": "reactionTypeEmoji", emoji: heart };
  }
  const { types } = available;
  return (
    types.find((type) => type["@type"] === "reactionTypeEmoji" && type.emoji.startsWith(heart)) ?? types[0]
  );
}
