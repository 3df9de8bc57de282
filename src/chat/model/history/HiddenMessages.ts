import { blockingOf } from "../../../people/blockingOf.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import type { ChatModelServices } from "../ChatModelServices.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const mostPerRequest = 100;

/**
 * What the user doesn't want to see: messages of hidden senders and those that the keyword blocker
 * matches. They count as read once a newer message is visible, so that they don't keep the chat unread.
 */
export class HiddenMessages {
  private readonly senders = new Set<number>();
  private readonly reported = new Set<number>();

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly services: ChatModelServices,
  ) {
    state.window.filter((message) => this.hides(message));
  }

  hideSender(id: number): void {
    this.senders.add(id);
    this.apply();
  }

  /** Shows the messages of whoever isn't blocked any more. */
  follow(update: TdUpdate): void {
    const told = blockingOf(update);
    if (told && !told.isBlocked && this.senders.delete(told.userId)) this.apply();
  }

  /** The rules changed: every loaded message is judged anew. */
  apply(): void {
    this.state.window.filter((message) => this.hides(message));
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

  private hides(message: ChatMessage): boolean {
    if (message.isOutgoing || message.isService) return false;
    if (message.senderId !== undefined && this.senders.has(message.senderId)) return true;
    return this.services.keywordBlocker.matches(message.text);
  }
}
