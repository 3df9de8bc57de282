import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { People } from "../../../people/People.ts";
import { MessageReaction } from "../../../records/MessageReaction.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { MessageReactionUser } from "../records/MessageReactionUser.ts";

const mostUsers = 100;

/** Who gave a reaction, the last ones first. */
export async function reactionUsers(
  td: TdAccount,
  people: People,
  message: { readonly chat_id: number; readonly message_id: number },
  reaction: MessageReaction,
): Promise<readonly MessageReactionUser[]> {
  const { reactions } = await td.query({
    "@type": "getMessageAddedReactions",
    ...message,
    reaction_type: MessageReaction.type(reaction) as ReactionType,
    offset: "",
    limit: mostUsers,
  });
  return reactions.map(({ sender_id, date }) => {
    const id = senderId(sender_id);
    return { id, name: people.nameOf(id), photo: people.party(id)?.photo, date };
  });
}
