import type { Disposable } from "../../base/Disposable.ts";

const retryMs = 35;
const retryLimit = 160;

export interface JumpTarget {
  /** Null while no unread chat is loaded. */
  firstUnreadOffset(): number | null;
  /** False while there is no list that could scroll. */
  canScroll(): boolean;
  scrollTo(offset: number): void;
  loadMore(): void;
}

/** Goes to the first unread chat, and at the next request back to the top. */
export class FirstUnreadJump implements Disposable {
  private pending: { hasUnread: boolean; retries: number } | null = null;
  private goesToUnread = true;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly target: JumpTarget) {}

  /** `hasUnread` tells that an unread chat exists, so that it is worth loading chats until it comes. */
  begin(hasUnread: boolean): void {
    this.pending = { hasUnread, retries: 0 };
    this.tryAgainSoon();
  }

  /** To be called whenever the list changed. */
  tryNow(): void {
    if (!this.pending) return;
    const unread = this.target.firstUnreadOffset();
    if (this.target.canScroll() && (unread !== null || !this.pending.hasUnread)) {
      const offset = this.goesToUnread ? (unread ?? 0) : 0;
      this.end(offset, offset === 0);
      return;
    }
    if (unread === null) this.target.loadMore();
    this.tryAgainSoon();
  }

  dispose(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.pending = null;
  }

  private tryAgainSoon(): void {
    if (!this.pending || this.timer !== undefined) return;
    this.timer = setTimeout(() => {
      this.timer = undefined;
      if (!this.pending) return;
      this.pending.retries += 1;
      if (this.pending.retries > retryLimit) this.end(0, true);
      else this.tryNow();
    }, retryMs);
  }

  private end(offset: number, nextGoesToUnread: boolean): void {
    this.dispose();
    this.goesToUnread = nextGoesToUnread;
    this.target.scrollTo(offset);
  }
}
