import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { People } from "../../../people/People.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageReaction } from "../../../records/MessageReaction.ts";
import { senderId } from "../../../records/senderId.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { MessageReactionUser } from "../records/MessageReactionUser.ts";

const mostUsers = 100;
const colourMark = "\ufe0f";

const withoutMark = (emoji: string) => emoji.replaceAll(colourMark, "");

export class Reactions {
  constructor(
    private readonly chatId: number,
    private readonly td: TdAccount,
    private readonly people: People,
  ) {}

  async addEmoji(messageId: number, emoji: string): Promise<void> {
    await this.add(messageId, { "@type": "reactionTypeEmoji", emoji: await this.spelling(messageId, emoji) });
  }

  /** Telegram knows some emoji only without the mark that asks for their coloured form. */
  private async spelling(message_id: number, emoji: string): Promise<string> {
    if (!emoji.includes(colourMark)) return emoji;
    const available = await this.td.ask({
      "@type": "getMessageAvailableReactions",
      chat_id: this.chatId,
      message_id,
      row_size: 25,
    });
    const { top_reactions = [], recent_reactions = [], popular_reactions = [] } = available ?? {};
    const known = [...top_reactions, ...recent_reactions, ...popular_reactions].flatMap(({ type }) =>
      type["@type"] === "reactionTypeEmoji" ? [type.emoji] : [],
    );
    return known.find((one) => withoutMark(one) === withoutMark(emoji)) ?? emoji;
  }

  async add(messageId: number, type: ReactionType): Promise<void> {
    await this.td.query({
      "@type": "addMessageReaction",
      chat_id: this.chatId,
      message_id: messageId,
      reaction_type: type,
      is_big: false,
      update_recent_reactions: true,
    });
  }

  async toggle({ id }: ChatMessage, reaction: MessageReaction): Promise<void> {
    const type = MessageReaction.type(reaction) as ReactionType;
    if (!reaction.isChosen) return this.add(id, type);
    await this.td.query({
      "@type": "removeMessageReaction",
      chat_id: this.chatId,
      message_id: id,
      reaction_type: type,
    });
  }

  async users({ id }: ChatMessage, reaction: MessageReaction): Promise<readonly MessageReactionUser[]> {
    const reply = await this.td.query({
      "@type": "getMessageAddedReactions",
      chat_id: this.chatId,
      message_id: id,
      reaction_type: MessageReaction.type(reaction) as ReactionType,
      offset: "",
      limit: mostUsers,
    });
    return reply.reactions.map(({ sender_id: sender, date }) => {
      const id = senderId(sender);
      return { name: this.people.nameOf(id), photo: this.people.party(id)?.photo, date };
    });
  }
}
