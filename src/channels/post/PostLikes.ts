import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestChoice } from "../../base/LatestChoice.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** What the likes need of the posts' chat. */
interface Reacting {
  readonly chatId: number;
  message(id: number): ChatMessage | undefined;
  addReaction(messageId: number, emoji: string): Promise<void>;
  toggleReaction(message: ChatMessage, reaction: MessageReaction): Promise<void>;
}

const heart = "❤";

/** Likes are reactions: the user's own is a heart where the chat has it, and every reaction of anybody counts. */
export class PostLikes extends ChangeNotifier {
  private readonly choices = new Map<number, LatestChoice<boolean>>();

  constructor(
    private readonly posts: Reacting,
    private readonly td: Pick<TdAccount, "query">,
  ) {
    super();
  }

  isLiked({ id, reactions }: ChatMessage): boolean {
    return this.choices.get(id)?.value ?? isLikedIn(reactions);
  }

  count(message: ChatMessage): number {
    const told = message.reactions.reduce((sum, { count }) => sum + count, 0);
    return Math.max(0, told + Number(this.isLiked(message)) - Number(isLikedIn(message.reactions)));
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  toggle(message: ChatMessage): Promise<void> {
    const { id } = message;
    const choice =
      this.choices.get(id) ??
      new LatestChoice<boolean>(
        (isLiked) => (isLiked ? this.like(id) : this.unlike(id)),
        (value) => {
          if (value === undefined) this.choices.delete(id);
          this.notifyListeners();
        },
      );
    this.choices.set(id, choice);
    return choice.choose(!this.isLiked(message));
  }

  private async like(id: number): Promise<void> {
    const available = await this.td.query({
      "@type": "getMessageAvailableReactions",
      chat_id: this.posts.chatId,
      message_id: id,
      row_size: 25,
    });
    const { top_reactions, recent_reactions, popular_reactions } = available;
    const emoji = [...top_reactions, ...recent_reactions, ...popular_reactions].flatMap(({ type }) =>
      type["@type"] === "reactionTypeEmoji" ? [type.emoji] : [],
    );
    const chosen = emoji.find((one) => one.startsWith(heart)) ?? emoji[0];
    await this.posts.addReaction(id, chosen ?? heart);
  }

  private async unlike(id: number): Promise<void> {
    const message = this.posts.message(id);
    for (const reaction of message?.reactions ?? [])
      if (reaction.isChosen) await this.posts.toggleReaction(message!, reaction);
  }
}

const isLikedIn = (reactions: readonly MessageReaction[]) => reactions.some(({ isChosen }) => isChosen);
