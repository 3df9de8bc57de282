import type { ReactionType } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { delay } from "../../base/timing.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessageReaction } from "../../records/MessageReaction.ts";
import { TDParse } from "../../records/TDParse.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { giveReaction, takeReactionBack } from "../model/actions/reactionRequests.ts";
import { forgetLikeReaction, likeReaction } from "./likeReaction.ts";

type Choice = PendingChoices<{ isLiked: boolean }>;

/** The update with the new count is drawn in the next frame. */
const settleMs = 100;

/** Likes are reactions: the user's own is a heart where the chat has it, and every reaction of anybody counts. */
export class PostLikes extends ChangeNotifier {
  static readonly of = perAccount((account: Account, chatId: number) => new PostLikes(account, chatId));

  private readonly choices = new Map<number, Choice>();

  private constructor(
    private readonly account: Pick<Account, "td">,
    private readonly chatId: number,
  ) {
    super();
  }

  isLiked({ id, reactions }: ChatMessage): boolean {
    return this.choices.get(id)?.value.isLiked ?? isLikedIn(reactions);
  }

  count(message: ChatMessage): number {
    const told = message.reactions.reduce((sum, { count }) => sum + count, 0);
    return Math.max(0, told + Number(this.isLiked(message)) - Number(isLikedIn(message.reactions)));
  }

  /** Shows at once; goes back and fails when Telegram refuses. */
  toggle(message: ChatMessage): Promise<void> {
    return this.choiceOf(message.id).choose({ isLiked: !this.isLiked(message) });
  }

  /** Whether the post is to be liked, if Telegram doesn't know that yet. */
  choiceOf(id: number): Choice {
    const known = this.choices.get(id);
    if (known) return known;
    const choice: Choice = new PendingChoices(
      this.account.td,
      `liked/${this.chatId}/${id}`,
      ({ isLiked = false }) => this.tell(id, isLiked),
    );
    choice.addListener(() => this.notifyListeners());
    this.choices.set(id, choice);
    return choice;
  }

  private async tell(id: number, isLiked: boolean): Promise<void> {
    if (isLiked) await this.like(id);
    else await this.unlike(id);
    await delay(settleMs);
  }

  private async like(id: number): Promise<void> {
    const { td } = this.account;
    const reaction = await likeReaction(td, this.chatId, id);
    try {
      if (reaction) await giveReaction(td, this.chatId, id, reaction);
    } catch (error) {
      forgetLikeReaction(td, this.chatId);
      throw error;
    }
  }

  private async unlike(id: number): Promise<void> {
    const { td } = this.account;
    const message = await td.query({ "@type": "getMessage", chat_id: this.chatId, message_id: id });
    const post = TDParse.message(message);
    for (const reaction of post?.reactions.filter(isLike) ?? [])
      await takeReactionBack(td, this.chatId, id, MessageReaction.type(reaction) as ReactionType);
  }
}

/** Stars that were given can't be taken back. */
const isLike = ({ isChosen, isPaid }: MessageReaction) => isChosen && !isPaid;

const isLikedIn = (reactions: readonly MessageReaction[]) => reactions.some(isLike);
