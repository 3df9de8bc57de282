import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { ReadSoFar } from "../../model/history/ReadMarker.ts";

/** Where what is unread begins, and the line that says so. The line stays where it is once everything was read. */
export class UnreadLine {
  /** What was read when the line was drawn: it stands below that. */
  private read: ReadSoFar | undefined;
  private wasAllRead = true;

  constructor(
    private readonly model: Pick<
      ChatViewModel,
      | "window"
      | "unreadCount"
      | "hasUnseen"
      | "lastReadInboxMessageId"
      | "startsAfter"
      | "hasNewerMessages"
      | "readSoFar"
    >,
  ) {}

  /**
   * Draws the line anew when there are unread messages for the first time, or again, but not for those that come in
   * before the reader's eyes. False when it stays.
   */
  follow({ isWatchedComing = false } = {}): boolean {
    const { hasUnseen } = this.model;
    // The count comes later than the messages.
    if (!hasUnseen) this.wasAllRead = true;
    if (!hasUnseen || !this.wasAllRead || isWatchedComing) return false;
    this.wasAllRead = false;
    this.read = this.model.readSoFar;
    return true;
  }

  /** The message that the line stands above. */
  get messageId(): number | undefined {
    return !this.read || this.model.startsAfter(this.read.upTo) ? undefined : this.firstAfter(this.read);
  }

  /** The first message that the user has yet to read; undefined also when it isn't loaded. */
  get firstUnreadId(): number | undefined {
    return this.beyond === "older" ? undefined : this.firstAfter(this.model.readSoFar);
  }

  /** Past which end of the window that message lies, if it isn't loaded: the chat opened elsewhere, or a jump led away. */
  get beyond(): "older" | "newer" | undefined {
    const { unreadCount, lastReadInboxMessageId: lastRead, hasNewerMessages } = this.model;
    if (unreadCount === 0) return undefined;
    if (this.model.startsAfter(lastRead)) return "older";
    return hasNewerMessages && this.firstAfter(this.model.readSoFar) === undefined ? "newer" : undefined;
  }

  private firstAfter(read: ReadSoFar): number | undefined {
    const { window } = this.model;
    for (const message of window.after(read.upTo)) {
      const { id, isOutgoing, isService } = message;
      if (!isOutgoing && !isService && window.isVisible(id) && !read.inTopic(message)) return id;
    }
    return undefined;
  }
}
