import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { ChatMemory } from "./ChatMemory.ts";
import type { Drafts } from "./Drafts.ts";

interface Answer {
  readonly messageId: number;
  /** Whose name was put into the draft with it. */
  readonly mentionedId?: number;
}

const memory = new ChatMemory<Answer>("answer");

/** What the next text is: a message, a reply or another version of a sent one. */
export class ComposerModes {
  /** The message that is kept as the one being answered. */
  private keptId: number | undefined;
  /** Whose name came into the draft with the answer. */
  private mentionedId: number | undefined;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly drafts: Drafts,
  ) {
    if (!state.isFeed) state.resources.add(state.addListener(() => this.keepAnswer()));
  }

  /** The user goes on answering what they were answering when they left. */
  async resume(): Promise<void> {
    const { state, td } = this;
    const kept = memory.get(td, state.chatId, state.topicId);
    if (!kept) return;
    const reply = await td.ask({
      "@type": "getMessage",
      chat_id: state.chatId,
      message_id: kept.messageId,
    });
    const message = reply && TDParse.message(reply);
    if (!message || state.isDisposed || state.replyTarget || state.editTarget || this.drafts.isTouched)
      return;
    this.mentionedId = kept.mentionedId;
    state.replyTarget = message;
    state.notifyListeners();
  }

  setReply(message: ChatMessage | undefined): void {
    if (message) this.drafts.endEdit(false);
    this.cancelReply();
    const isMentioned = message && this.state.isGroup && !message.isOutgoing && this.mention(message);
    this.mentionedId = isMentioned ? message.senderId : undefined;
    this.state.replyTarget = message;
    this.state.notifyListeners();
  }

  setEdit(message: ChatMessage | undefined): void {
    if (message) {
      this.drafts.endEdit(false);
      this.cancelReply();
      this.drafts.beginEdit(message);
    } else this.drafts.endEdit(true);
    this.state.notifyListeners();
  }

  /** Puts the message's sender into the draft, unless they are there; a chat can't be mentioned. */
  mention({ senderName, senderId = 0 }: ChatMessage): boolean {
    const name = senderName?.trim();
    return Boolean(name) && senderId > 0 && this.drafts.insertMention(name!, senderId);
  }

  forget(ids: readonly number[]): void {
    const { replyTarget, editTarget } = this.state;
    if (replyTarget && ids.includes(replyTarget.id)) this.state.replyTarget = undefined;
    if (editTarget && ids.includes(editTarget.id)) this.drafts.endEdit(false);
    this.drafts.releaseEdits(ids);
  }

  /** The name that came with the answer goes with it. */
  private cancelReply(): void {
    const { replyTarget } = this.state;
    this.state.replyTarget = undefined;
    if (replyTarget && this.mentionedId !== undefined) this.drafts.removeMention(this.mentionedId);
  }

  private keepAnswer(): void {
    const { replyTarget, chatId, topicId } = this.state;
    const messageId = replyTarget?.id;
    if (messageId === this.keptId) return;
    this.keptId = messageId;
    if (messageId === undefined) this.mentionedId = undefined;
    const { mentionedId } = this;
    memory.set(this.td, chatId, messageId === undefined ? undefined : { messageId, mentionedId }, topicId);
  }
}
