import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { LatestChoice } from "../../base/LatestChoice.ts";
import { delay } from "../../base/timing.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";
import { Reactions } from "../model/actions/Reactions.ts";
import { forgetLikeReaction, likeReaction } from "./likeReaction.ts";

/** What the likes need of the posts' chat. */
interface PostSource {
  readonly chatId: number;
  message(id: number): ChatMessage | undefined;
}

/** The update with the new count is drawn in the next frame. */
const settleMs = 100;

/** Likes are reactions: the user's own is a heart where the chat has it, and every reaction of anybody counts. */
export class PostLikes extends ChangeNotifier {
  private readonly choices = new Map<number, LatestChoice<boolean>>();
  private readonly reactions: Reactions;

  constructor(
    private readonly posts: PostSource,
    private readonly account: Pick<Account, "people" | "td">,
  ) {
    super();
    this.reactions = new Reactions(posts.chatId, account.td, account.people);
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
        (isLiked) => this.tell(id, isLiked),
        (value) => {
          if (value === undefined) this.choices.delete(id);
          this.notifyListeners();
        },
      );
    this.choices.set(id, choice);
    return choice.choose(!this.isLiked(message));
  }

  private async tell(id: number, isLiked: boolean): Promise<void> {
    if (isLiked) await this.like(id);
    else await this.unlike(id);
    await delay(settleMs);
  }

  private async like(id: number): Promise<void> {
    const { td } = this.account;
    const { chatId } = this.posts;
    const reaction = await likeReaction(td, chatId, id);
    try {
      if (reaction) await this.reactions.add(id, reaction);
    } catch (error) {
      forgetLikeReaction(td, chatId);
      throw error;
    }
  }

  private async unlike(id: number): Promise<void> {
    const message = this.posts.message(id);
    for (const reaction of message?.reactions ?? [])
      if (reaction.isChosen) await this.reactions.toggle(message!, reaction);
  }
}

const isLikedIn = (reactions: readonly MessageReaction[]) => reactions.some(({ isChosen }) => isChosen);
