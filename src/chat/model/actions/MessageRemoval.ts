import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { messageRights } from "../../../tdlib/messageRights.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { PinnedMessages } from "../header/PinnedMessages.ts";
import type { Transcript } from "../history/Transcript.ts";
import { deleteMessages } from "../outbox/deleteMessages.ts";
import type { OutboxBubbles } from "../sending/OutboxBubbles.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { ComposerModes } from "../writing/ComposerModes.ts";
import { senderOf } from "./senderOf.ts";

/** Takes messages out of the chat, and everything that refers to them. */
export class MessageRemoval {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly transcript: Transcript,
    private readonly pinned: PinnedMessages,
    private readonly modes: ComposerModes,
    private readonly outbox: OutboxBubbles,
  ) {}

  /** They are gone already: for good, or as long as the user may not read them. */
  forget(ids: readonly number[], { canReturn = false } = {}): ChatMessage[] {
    const removed = canReturn ? this.transcript.lose(ids) : this.transcript.remove(ids);
    const { editing, writing } = this.state;
    if (!canReturn) this.modes.forget(ids);
    // Once the user is back, they go on with it.
    else if (editing && ids.includes(editing.id)) writing.endEdit(false);
    this.pinned.remove(ids);
    this.state.notifySoon();
    return removed;
  }

  /** Removes them at once; when Telegram refuses, they are back. */
  async delete(ids: readonly number[], revoke = true): Promise<void> {
    const { window } = this.state;
    // Some may have been sent since the user was asked.
    const known = ids.map((id) => window.latestId(id)).filter((id) => !this.outbox.cancelLocal(id));
    const { generation } = window;
    const removed = this.forget(known);
    this.state.notifyListeners();
    if (known.length === 0) return;
    try {
      await deleteMessages(this.td, this.state.chatId, known, revoke);
    } catch (error) {
      // Another window takes them in with its pages.
      this.transcript.restore(known, generation === window.generation ? removed : []);
      void this.pinned.load();
      this.state.notifyListeners();
      throw error;
    }
  }

  async deleteFromSender(message: ChatMessage): Promise<void> {
    const { chatId: chat_id, window } = this.state;
    const ids = window.all.filter(({ senderId }) => senderId === message.senderId).map(({ id }) => id);
    // TDLib deletes none if one must stay, such as the one that opened a topic.
    const rights = await messageRights(this.td, chat_id, ids);
    // For the other request TDLib takes out everything at once, and never brings it back when Telegram refuses.
    await this.delete(ids.filter((_, index) => rights[index]?.can_be_deleted_for_all_users));
    await this.td.query({ "@type": "deleteChatMessagesBySender", chat_id, sender_id: senderOf(message) });
  }
}
