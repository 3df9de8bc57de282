import type { ChatViewModel } from "../../model/ChatViewModel.ts";

/** Where what is unread begins, and the line that says so. The line stays where it is once everything was read. */
export class UnreadLine {
  /** The newest message above the line. */
  private readUpTo: number | undefined;
  private wasAllRead = true;

  constructor(
    private readonly model: Pick<
      ChatViewModel,
      "window" | "unreadCount" | "hasUnseen" | "lastReadInboxMessageId" | "startsAfter" | "hasNewerMessages"
    >,
  ) {}

  /**
   * Draws the line anew when there are unread messages for the first time, or again, but not for those that come in
   * before the reader's eyes. False when it stays.
   */
  follow({ isWatchedComing = false } = {}): boolean {
    const { hasUnseen, lastReadInboxMessageId } = this.model;
    // The count comes later than the messages.
    if (!hasUnseen) this.wasAllRead = true;
    if (!hasUnseen || !this.wasAllRead || isWatchedComing) return false;
    this.wasAllRead = false;
    this.readUpTo = lastReadInboxMessageId;
    return true;
  }

  /** The message that the line stands above. */
  get messageId(): number | undefined {
    return this.readUpTo === undefined || this.model.startsAfter(this.readUpTo)
      ? undefined
      : this.firstAfter(this.readUpTo);
  }

  /** The first message that the user has yet to read; undefined also when it isn't loaded. */
  get firstUnreadId(): number | undefined {
    return this.beyond === "older" ? undefined : this.firstAfter(this.model.lastReadInboxMessageId);
  }

  /** Past which end of the window that message lies, if it isn't loaded: the chat opened elsewhere, or a jump led away. */
  get beyond(): "older" | "newer" | undefined {
    const { unreadCount, lastReadInboxMessageId: lastRead, hasNewerMessages } = this.model;
    if (unreadCount === 0) return undefined;
    if (this.model.startsAfter(lastRead)) return "older";
    return hasNewerMessages && this.firstAfter(lastRead) === undefined ? "newer" : undefined;
  }

  private firstAfter(readUpTo: number): number | undefined {
    const { window } = this.model;
    for (const { id, isOutgoing, isService } of window.after(readUpTo))
      if (!isOutgoing && !isService && window.isVisible(id)) return id;
    return undefined;
  }
}
