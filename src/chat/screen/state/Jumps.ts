import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { targetShare, unreadAnchor } from "./openingAnchor.ts";
import type { ShownMessages } from "./ShownMessages.ts";
import type { UnreadLine } from "./UnreadLine.ts";

/** So near to the end, in layout pixels, there is no way to be seen. */
const nearEnd = 48;
/** From the upper edge, in heights of the view: what is unread further down is worth a stop on the way to the newest. */
const farAhead = 1.5;
const duration = { newest: 160, unread: 300, message: 220, pinned: 140 };

interface Reader {
  /** They begin to go elsewhere. */
  onLeave(): void;
  /** They are at the newest message. */
  onNewest(): void;
  /** They wait for something to be loaded, or no longer. */
  onWait(): void;
}

/** Leads the reader to what they ask for, which may have to be loaded first. */
export class Jumps {
  /** What they asked for last and isn't loaded yet. */
  private awaited: object | undefined;
  /** Where they belong, once it is loaded. */
  private goal: "newest" | "unread" | undefined;

  constructor(
    private readonly model: ChatViewModel,
    private readonly shown: ShownMessages,
    private readonly unread: UnreadLine,
    private readonly reader: Reader,
  ) {}

  get isWaiting(): boolean {
    return this.awaited !== undefined;
  }

  /** The reader belongs to the first unread message, which may lie before the window. */
  get isSeekingUnread(): boolean {
    return this.goal === "unread";
  }

  seekUnread(): void {
    if (this.unread.beyond === "older") this.goal = "unread";
  }

  /** The reader moves by their own hand: only what they asked for may still take them elsewhere. */
  rest(): void {
    if (!this.isWaiting) this.goal = undefined;
  }

  /** What was loaded may be what they wait for. False when it isn't, or was shown before. */
  arrive(hasOtherRows: boolean): boolean {
    const { model, shown } = this;
    const messageId = model.consumePendingScrollToId();
    if (messageId !== undefined) shown.show({ messageId, share: targetShare });
    else if (this.goal === "newest" && hasOtherRows) shown.show("end");
    else if (this.goal === "unread" && !this.unread.beyond) this.showUnread();
    else return false;
    return true;
  }

  /** The button that tells of unread messages further down leads past none that are far ahead. */
  readOn(): Promise<void> {
    const { unread, shown } = this;
    const { firstUnreadId } = unread;
    const box = firstUnreadId === undefined ? undefined : shown.boxOf(firstUnreadId);
    const isNear = firstUnreadId === undefined || (box && box.top <= farAhead * shown.view!.height);
    return unread.beyond || !isNear ? this.toFirstUnread() : this.toNewest();
  }

  /** However the reader goes to the newest messages, they have done with the others. */
  async toNewest({ isAtOnce = false } = {}): Promise<void> {
    const { model, shown, reader } = this;
    if (this.goal === "newest") return;
    reader.onLeave();
    if (model.hasNewerMessages) {
      if (!(await this.load("newest", () => model.loadLatestHistory()))) return;
    } else {
      this.cancel();
      shown.show("end", isAtOnce || shown.distanceToEnd < nearEnd ? 0 : duration.newest);
    }
    reader.onNewest();
    await model.markLoadedMessagesRead();
  }

  async toFirstUnread(): Promise<void> {
    this.reader.onLeave();
    if (!this.unread.beyond) this.showUnread(duration.unread);
    else await this.load("unread", () => this.loadFirstUnread());
  }

  /** In a forum, pages of what follows the last read message may have been read in their topics. */
  private async loadFirstUnread(): Promise<boolean> {
    const { model, unread } = this;
    const isThere = await model.loadAroundMessage(model.lastReadInboxMessageId, { scrollToTarget: false });
    while (this.isSeekingUnread && unread.beyond === "newer" && (await model.loadNewer()));
    return isThere;
  }

  /** Brings a message into view, loading what lies around it when needed. */
  async toMessage(messageId: number, { isPinned = false } = {}): Promise<void> {
    const { model, shown, reader } = this;
    const box = shown.boxOf(messageId);
    const isSeen = box && box.top >= shown.view!.headroom && box.bottom <= shown.view!.height;
    if (isPinned && isSeen) return;
    reader.onLeave();
    if (shown.entries.keyOf(messageId) !== undefined) {
      this.cancel();
      shown.show({ messageId, share: targetShare }, isPinned ? duration.pinned : duration.message);
      return;
    }
    // The model names the message once its surroundings are there.
    const isThere = await this.load(undefined, () => model.loadAroundMessage(messageId));
    // One that the user doesn't want to see is loaded, but not shown.
    const reason = model.message(messageId) ? "chatListBlockedPlaceholder" : "messageReplyDeleted";
    if (isThere === false) showToast(reason);
  }

  /** What the reader waits for will no longer take them away. */
  cancel(): void {
    this.awaited = undefined;
    this.goal = undefined;
  }

  private showUnread(time = 0): void {
    this.cancel();
    const id = this.unread.firstUnreadId;
    this.shown.show(id === undefined ? "end" : unreadAnchor(id), time);
  }

  /** Says when Telegram refuses; undefined then, and when the reader went elsewhere meanwhile. */
  private async load(goal: typeof this.goal, fetch: () => Promise<boolean>): Promise<boolean | undefined> {
    const awaited = {};
    this.awaited = awaited;
    this.goal = goal;
    this.reader.onWait();
    const isCurrent = () => this.awaited === awaited;
    try {
      const hasCome = await fetch();
      return isCurrent() ? hasCome : undefined;
    } catch (error) {
      if (isCurrent()) showFailure(error, "loadFailed");
      return undefined;
    } finally {
      if (isCurrent()) {
        this.cancel();
        this.reader.onWait();
      }
    }
  }
}
