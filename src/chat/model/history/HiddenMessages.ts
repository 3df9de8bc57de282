import type { UnwantedMessages } from "../../../people/UnwantedMessages.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const mostPerRequest = 100;

/** Unwanted messages count as read once a newer one is visible, so that they don't keep the chat unread. */
export class HiddenMessages {
  private readonly reported = new Set<number>();

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly services: ChatModelServices,
    private readonly unwanted: UnwantedMessages,
  ) {
    state.window.filter((message) => unwanted.has(message));
  }

  /** Other messages are unwanted now: every loaded one is judged anew. */
  apply(): void {
    this.state.window.filter((message) => this.unwanted.has(message));
    this.report();
    this.state.notifySoon();
  }

  /** Marks hidden messages read, as far as that marks no visible one: what is older counts as read with them. */
  report(): void {
    const { unreportedHidden } = this.state.window;
    if (unreportedHidden.size === 0) return;
    const boundary = this.readTo();
    const ids: number[] = [];
    for (const id of unreportedHidden) {
      if (id > boundary) continue;
      unreportedHidden.delete(id);
      if (!this.reported.has(id)) ids.push(id);
      this.reported.add(id);
    }
    if (this.services.ghostMode.suppressReadReceipts) return;
    ids.sort((a, b) => a - b);
    for (let start = 0; start < ids.length; start += mostPerRequest) {
      void this.td.ask({
        "@type": "viewMessages",
        chat_id: this.state.chatId,
        message_ids: ids.slice(start, start + mostPerRequest),
        force_read: true,
      });
    }
  }

  /** The newest message that everything before is read of, or hidden. */
  private readTo(): number {
    const { window, lastReadInboxMessageId: lastRead, unreadCount } = this.state;
    const { oldest, visible, newestVisible, newest } = window;
    // Unread messages may lie before the window.
    if (unreadCount > 0 && (oldest?.id ?? 0) > lastRead) return lastRead;
    const unread = visible.find(({ id, isOutgoing }) => id > lastRead && !isOutgoing);
    return unread ? unread.id : ((newestVisible ?? newest)?.id ?? 0);
  }
}
