import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { Drafts } from "./Drafts.ts";

/** What the next text is: a message, a reply or another version of a sent one. */
export class ComposerModes {
  constructor(
    private readonly state: ConversationState,
    private readonly drafts: Drafts,
  ) {}

  setReply(message: ChatMessage | undefined): void {
    if (message) this.drafts.endEdit(false);
    this.state.replyTarget = message;
    if (message && this.state.isGroup && !message.isOutgoing) this.mention(message);
    this.state.notifyListeners();
  }

  setEdit(message: ChatMessage | undefined): void {
    if (message) {
      this.state.replyTarget = undefined;
      this.drafts.endEdit(false);
      this.drafts.beginEdit(message);
    } else this.drafts.endEdit(true);
    this.state.notifyListeners();
  }

  /** Puts the message's sender into the draft; a chat can't be mentioned. */
  mention({ senderName, senderId = 0 }: ChatMessage): void {
    const name = senderName?.trim();
    if (name && senderId > 0) this.drafts.insertMention(name, senderId);
  }

  forget(ids: readonly number[]): void {
    const { replyTarget, editTarget } = this.state;
    if (replyTarget && ids.includes(replyTarget.id)) this.state.replyTarget = undefined;
    if (editTarget && ids.includes(editTarget.id)) this.drafts.endEdit(false);
    this.drafts.releaseEdits(ids);
  }
}
