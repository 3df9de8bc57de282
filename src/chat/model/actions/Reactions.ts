import type { ReactionType } from "../../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageReaction } from "../../../records/MessageReaction.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { Profiles } from "../details/Profiles.ts";
import type { MessageReactionUser } from "../records/MessageReactionUser.ts";

const mostUsers = 100;
const colourMark = "\ufe0f";

const withoutMark = (emoji: string) => emoji.replaceAll(colourMark, "");

export class Reactions {
  constructor(
    private readonly chatId: number,
    private readonly requests: ChatRequests,
    private readonly profiles: Profiles,
  ) {}

  async addEmoji(messageId: number, emoji: string): Promise<void> {
    await this.add(messageId, { "@type": "reactionTypeEmoji", emoji: await this.spelling(messageId, emoji) });
  }

  /** Telegram knows some emoji only without the mark that asks for their coloured form. */
  private async spelling(message_id: number, emoji: string): Promise<string> {
    if (!emoji.includes(colourMark)) return emoji;
    const available = await this.requests.ask({
      "@type": "getMessageAvailableReactions",
      chat_id: this.chatId,
      message_id,
      row_size: 25,
    });
    const known = ["top_reactions", "recent_reactions", "popular_reactions"]
      .flatMap((list) => TdJson.objects(available ?? {}, list) ?? [])
      .map((reaction) => TdJson.str(TdJson.obj(reaction, "type") ?? {}, "emoji") ?? "");
    return known.find((one) => withoutMark(one) === withoutMark(emoji)) ?? emoji;
  }

  async add(messageId: number, type: ReactionType): Promise<void> {
    await this.requests.query({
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
    await this.requests.query({
      "@type": "removeMessageReaction",
      chat_id: this.chatId,
      message_id: id,
      reaction_type: type,
    });
  }

  async users({ id }: ChatMessage, reaction: MessageReaction): Promise<readonly MessageReactionUser[]> {
    const reply = await this.requests.query({
      "@type": "getMessageAddedReactions",
      chat_id: this.chatId,
      message_id: id,
      reaction_type: MessageReaction.type(reaction) as ReactionType,
      offset: "",
      limit: mostUsers,
    });
    const users = (TdJson.objects(reply, "reactions") ?? []).map(async (entry) => {
      const sender = TdJson.obj(entry, "sender_id") ?? {};
      const senderId = TdJson.integer(sender, "user_id") ?? TdJson.integer(sender, "chat_id");
      if (senderId === undefined) return undefined;
      const { name, photo } = await this.profiles.load(senderId);
      return { name, photo, date: TdJson.integer(entry, "date") ?? 0 };
    });
    return (await Promise.all(users)).filter((user) => user !== undefined);
  }
}
