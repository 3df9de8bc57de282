import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { shallowEqual } from "../../../base/useSelector.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { listenToLifecycle } from "../../../platform/AppLifecycle.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { MessageSelection } from "../../selection/MessageSelection.ts";
import type { RowAnchor, ScrollAnchor } from "../../transcript/ScrollAnchor.ts";
import { AdSlots, type TranscriptAds } from "./AdSlots.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";
import { EdgeLoader } from "./EdgeLoader.ts";
import { EndFollower } from "./EndFollower.ts";
import { EndRows, type ScreenRow } from "./EndRows.ts";
import { EntryList } from "./EntryList.ts";
import { type Floating, floatingOver } from "./floatingOver.ts";
import { isWatched } from "./isWatched.ts";
import { openConversations } from "./openConversations.ts";
import {
  type OpeningAnchor,
  openingAnchor,
  targetShare,
  unreadAnchor,
  unreadShare,
} from "./openingAnchor.ts";
import { Sight } from "./Sight.ts";
import type { TranscriptView } from "./TranscriptView.ts";
import { UnreadLine } from "./UnreadLine.ts";

/** All in layout pixels from the end of the transcript. */
const bottom = { reached: 24, jumps: 48, seen: 72, near: 80 };
/** From the upper edge, in heights of the view: what is unread further down is worth a stop on the way to the newest. */
const farAhead = 1.5;
/** History that lies on this device is there sooner. */
const seedDelay = 150;
const duration = { follow: 160, unread: 300, reveal: 220, pinned: 140 };

interface ChatViewStateOptions {
  /** The message that the chat was opened at. */
  readonly initialMessageId?: number;
  readonly leftAt?: MessageAnchor;
  readonly openAtLatest: boolean;
  /** Told whenever the reader or the rows moved. */
  readonly onAnchor?: (anchor: MessageAnchor | undefined) => void;
  /** What a channel shows between its posts. */
  readonly ads?: TranscriptAds;
}

/** What the conversation's screen keeps beside its model: where the reader is, and what floats over the messages. */
export class ChatViewState extends ChangeNotifier {
  readonly selection: MessageSelection;
  private readonly entries: EntryList;
  private readonly ends: EndRows;
  private readonly ads: AdSlots | undefined;
  private readonly edges: EdgeLoader;
  private readonly unread: UnreadLine;
  private readonly follower: EndFollower;
  private readonly sight = new Sight(() => this.look());
  private readonly subscriptions = new DisposableStore();
  private view: TranscriptView | null = null;
  private lastAnchor: ScrollAnchor | undefined;

  /** The first history was shown. */
  hasOpened = false;
  /** What is shown stands in for what the chat was opened for. */
  private showsStandIn = false;
  private readonly seedTimer: ReturnType<typeof setTimeout>;
  /** The first history takes its time. */
  private isSlow = false;
  private newestId = 0;
  /** What the reader asked for and isn't loaded yet. */
  private jump: object | undefined;
  /** Where they belong, once it is loaded. */
  private goal: "newest" | "unread" | undefined;
  /** Messages came that they will follow once their hand rests. */
  private hasToFollow = false;

  /** The reader's last step led to older messages. */
  isMovingUp = false;
  floating: Floating = { showsJump: false, unread: undefined, unreadCount: 0, awaited: "jump" };

  constructor(
    readonly model: ChatViewModel,
    private readonly options: ChatViewStateOptions,
  ) {
    super();
    this.selection = new MessageSelection(model);
    this.entries = new EntryList(model);
    this.ends = new EndRows(model);
    this.unread = new UnreadLine(model);
    this.follower = new EndFollower(model);
    if (options.ads) this.ads = this.subscriptions.add(new AdSlots(options.ads, model, () => this.onModel()));
    this.edges = new EdgeLoader(model, () => this.view);
    this.subscriptions.add(model.addListener(() => this.onModel()));
    this.subscriptions.add(listenToLifecycle(() => this.look()));
    const open = openConversations(model.account.td);
    open.add(this);
    this.subscriptions.addCallback(() => open.delete(this));
    this.seedTimer = setTimeout(() => {
      this.isSlow = true;
      this.showSeed();
    }, seedDelay);
  }

  get openAtLatest(): boolean {
    return this.options.openAtLatest;
  }

  get rows(): readonly ScreenRow[] {
    return this.ends.rows;
  }

  /** False when nothing changed. The view is given when the reader has seen the rows in it. */
  private updateRows(seenIn?: TranscriptView | null): boolean {
    this.entries.update(this.unread.messageId);
    this.ads?.update(this.entries.rows, seenIn);
    return this.ends.update(this.ads?.rows ?? this.entries.rows);
  }

  /** An ad after the newest message is nothing that anybody has to reach. */
  private get distanceToEnd(): number {
    const { view, ads } = this;
    return view ? Math.max(0, view.distanceToEnd - (ads?.footHeight(view) ?? 0)) : 0;
  }

  /** The reader has the newest message before them, if they look. */
  private get isAtEnd(): boolean {
    return !this.model.hasNewerMessages && this.distanceToEnd <= bottom.seen;
  }

  /** For the list's `ref`. */
  readonly attach = (view: TranscriptView | null): void => {
    if (!view) this.lastAnchor = this.view?.anchor;
    this.view = view;
    if (!view) return;
    // The same conversation in another layout.
    if (this.hasOpened && this.lastAnchor) view.show(this.lastAnchor);
    this.onModel();
  };

  /** The user has the newest messages before them. */
  get showsEnd(): boolean {
    return isWatched(this.view) && this.isAtEnd;
  }

  /** Where the reader is, for the next time; nothing at the end. */
  get leftAt(): MessageAnchor | undefined {
    if (!this.hasOpened || !this.view || this.view.distanceToEnd < 1) return undefined;
    const { anchor } = this.view;
    if (anchor === "end") return undefined;
    const messageId = this.messageNextTo(anchor.row);
    const row = this.view.boxOf(anchor.row);
    const message = messageId && this.view.boxOf(this.entries.keyOf(messageId)!);
    // Other rows may have moved already, when the layout changes and the chat closes for that.
    return row && message ? { messageId, top: anchor.top + message.top - row.top } : undefined;
  }

  private messageNextTo(rowId: string): number | undefined {
    const ofRow = this.entries.messageAt(rowId);
    if (ofRow !== undefined) return ofRow;
    const next = this.rows.slice(1 + this.rows.findIndex(({ id }) => id === rowId));
    for (const { id } of next)
      if (this.entries.messageAt(id) !== undefined) return this.entries.messageAt(id);
    return this.model.window.newestVisible?.id;
  }

  override dispose(): void {
    clearTimeout(this.seedTimer);
    this.subscriptions.dispose();
    this.edges.dispose();
    this.sight.dispose();
    this.selection.dispose();
    super.dispose();
  }

  // What the user does

  /** Arrow and page keys move in the messages from here on. */
  focusMessages(): void {
    this.view?.focusList();
  }

  /** The list moved, by the user or under them. */
  readonly onMove = (byUser: boolean): void => {
    if (!this.hasOpened || !this.view) return;
    if (byUser) {
      if (!this.jump) this.goal = undefined;
      this.stay();
      if (this.view.isMovingUp && !this.isAtEnd) this.stand();
      this.edges.follow();
      this.turn(this.view.isMovingUp);
    } else if (!this.showsStandIn) this.edges.fill(this.goal === "unread");
    this.options.onAnchor?.(this.leftAt);
    this.look();
  };

  /** Begins to select with a message; an album is taken as a whole. */
  select(messageId: number): void {
    const [first = messageId, ...others] = this.entries.messagesWith(messageId);
    this.selection.begin(first, ...others);
  }

  /** The message that lies across an edge of the view, or next to it. */
  messageAtEdge(edge: "top" | "bottom"): number | undefined {
    const { view, model } = this;
    if (!view) return undefined;
    const isInView = ({ id }: ChatMessage) => {
      const key = this.entries.keyOf(id);
      const box = key && view.boxOf(key);
      return box && box.bottom > 0 && box.top < view.height;
    };
    return edge === "top" ? model.messages.find(isInView)?.id : model.messages.findLast(isInView)?.id;
  }

  /** The user reads on from here: no late answer takes them elsewhere. */
  private stay(): void {
    this.showsStandIn = false;
    this.model.stay();
  }

  /** The button that tells of unread messages further down leads past none that are far ahead. */
  readonly readOn = (): Promise<void> => {
    const { top = Number.POSITIVE_INFINITY } = this.firstUnreadBox ?? {};
    const isFarAhead = this.unread.firstUnreadId !== undefined && top > farAhead * this.view!.height;
    return this.unread.beyond || isFarAhead ? this.jumpToFirstUnread() : this.returnToLatest();
  };

  /** However the reader goes to the newest messages, they have done with the others. */
  readonly returnToLatest = async ({ isAtOnce = false } = {}): Promise<void> => {
    const { model, view } = this;
    if (this.goal === "newest") return;
    this.stay();
    if (model.hasNewerMessages) {
      if (!(await this.load("newest", () => model.loadLatestHistory()))) return;
    } else {
      this.jump = undefined;
      this.goal = undefined;
      const isNear = isAtOnce || (view && view.distanceToEnd < bottom.jumps);
      view?.show("end", { duration: isNear ? 0 : duration.follow });
    }
    this.follower.follow();
    await model.markLoadedMessagesRead();
  };

  readonly jumpToFirstUnread = async (): Promise<void> => {
    const { model } = this;
    this.stay();
    if (!this.unread.beyond) this.showUnread(duration.unread);
    else {
      const around = model.lastReadInboxMessageId;
      await this.load("unread", () => model.loadAroundMessage(around, { scrollToTarget: false }));
    }
  };

  /** Brings a message into view, loading what lies around it when needed. */
  async scrollToMessage(messageId: number, { isPinned = false } = {}): Promise<void> {
    if (this.entries.keyOf(messageId) === undefined) {
      // The model names the message once its surroundings are there.
      const isThere = await this.load(undefined, () => this.model.loadAroundMessage(messageId));
      if (isThere === false) showToast("messageReplyDeleted");
      return;
    }
    const box = this.view?.boxOf(this.entries.keyOf(messageId)!);
    const isSeen = box && box.top >= this.view!.headroom && box.bottom <= this.view!.height;
    if (isPinned && isSeen) return;
    this.stay();
    this.show({ messageId, share: targetShare }, isPinned ? duration.pinned : duration.reveal);
  }

  /** Says when Telegram refuses; undefined then, and when the reader went elsewhere meanwhile. */
  private async load(goal: typeof this.goal, fetch: () => Promise<boolean>): Promise<boolean | undefined> {
    const jump = {};
    this.jump = jump;
    this.goal = goal;
    this.look();
    const isCurrent = () => this.jump === jump && !this.isDisposed;
    try {
      const hasCome = await fetch();
      return isCurrent() ? hasCome : undefined;
    } catch (error) {
      if (isCurrent()) showFailure(error, "loadFailed");
      return undefined;
    } finally {
      if (isCurrent()) {
        this.jump = undefined;
        this.goal = undefined;
        this.look();
      }
    }
  }

  /** The on-screen keyboard takes another height. */
  readonly keyboardChanged = (): void => {
    if (this.isAtEnd) this.view?.show("end");
  };

  // What the model tells

  private onModel(): void {
    const { model } = this;
    const isDue = this.hasOpened ? this.showsStandIn && !model.showsStandIn : model.isInitialLoadDone;
    if (isDue && this.view) this.open();
    if (!this.hasOpened && this.isSlow) this.showSeed();
    if (isDue || !this.hasOpened) return;
    const isOther = this.updateRows(this.view);
    const target = model.consumePendingScrollToId();
    const newest = model.window.newestVisible;
    const hasNew = newest && newest.id > this.newestId;
    if (target !== undefined) this.show({ messageId: target, share: targetShare });
    else if (this.goal === "newest" && isOther) this.view?.show("end");
    else if (this.goal === "unread" && !this.unread.beyond) this.showUnread();
    // What the user's other devices send doesn't move them here.
    else if (hasNew && newest.isSending && model.rowKey(newest.id) > this.newestId)
      void this.returnToLatest();
    else if (hasNew) this.followNew();
    this.newestId = Math.max(this.newestId, newest?.id ?? 0);
    // Until other rows are drawn, the view's measures are those of the old ones; it tells when it moved.
    if (isOther) this.notifyListeners();
    else this.look();
  }

  /** The first history is there: shows the right part of it at once. */
  private open(): void {
    const { model, options } = this;
    const { initialMessageId, leftAt } = options;
    this.hasOpened = true;
    this.showsStandIn = model.showsStandIn;
    // The message itself may be deleted.
    const foundId = model.consumePendingScrollToId();
    if (initialMessageId !== undefined && foundId !== undefined && foundId !== initialMessageId)
      showToast("messageReplyDeleted");
    this.unread.follow();
    this.updateRows();
    const anchor = openingAnchor({
      messages: model.messages,
      targetId: initialMessageId && (foundId ?? initialMessageId),
      leftAt: leftAt && { ...leftAt, messageId: foundId ?? leftAt.messageId },
      openAtLatest: options.openAtLatest,
      firstUnreadId: this.unread.messageId,
      unreadCount: model.unreadCount,
      lastReadId: model.lastReadInboxMessageId,
      hasNewerMessages: model.hasNewerMessages,
    });
    this.show(anchor);
    this.newestId = model.window.newestVisible?.id ?? 0;
    if (anchor === "end" && !this.showsStandIn) {
      if (options.openAtLatest && isWatched(this.view)) void this.returnToLatest();
      else if (this.unread.beyond === "older") this.goal = "unread";
    }
    this.notifyListeners();
  }

  /**
   * What the caller knew is better than nothing while history is slow to come. It is the newest message: with
   * unread ones the chat opens elsewhere.
   */
  private showSeed(): void {
    const { messages, unreadCount, lastReadInboxMessageId: lastRead } = this.model;
    // What was read is known only once the chat itself is loaded.
    const isRead = unreadCount === 0 && messages.every(({ id, isOutgoing }) => isOutgoing || id <= lastRead);
    if (!this.hasOpened && isRead && this.updateRows()) this.notifyListeners();
  }

  private showUnread(time = 0): void {
    this.goal = undefined;
    const id = this.unread.firstUnreadId;
    this.show(id === undefined ? "end" : unreadAnchor(id), time);
  }

  /** Takes the reader along to what came after the end that they saw, until the first of it reaches the top. */
  private followNew(): void {
    const { view, entries } = this;
    const first = this.follower.firstNew;
    if (!view || first === undefined) return;
    this.hasToFollow = view.isUserScrolling;
    if (this.hasToFollow) return;
    const row = entries.keyOf(first)!;
    const top = unreadShare * view.height + entries.headingHeight(first);
    const led = view.anchor !== "end" && view.anchor.row === row ? view.anchor : undefined;
    const hasArrived = led && (view.boxOf(row)?.top ?? Number.POSITIVE_INFINITY) < led.top + 1;
    if (hasArrived) this.stand();
    else view.show(led ?? { row, top }, { duration: duration.follow });
  }

  private turn(isMovingUp: boolean): void {
    if (isMovingUp === this.isMovingUp) return;
    this.isMovingUp = isMovingUp;
    this.notifyListeners();
  }

  private show(anchor: OpeningAnchor | "end", time = 0): void {
    if (anchor === "end") {
      this.view?.show("end", { duration: time });
      return;
    }
    const withHeading = "share" in anchor && anchor.withHeading;
    const row = withHeading ? this.entries.headingOf(anchor.messageId) : this.entries.keyOf(anchor.messageId);
    const top = "top" in anchor ? anchor.top : anchor.share * (this.view?.height ?? 0);
    if (row) this.view?.show({ row, top }, { duration: time });
  }

  // What is unread

  /** Where it stands, with what is said above it, if it is drawn. */
  private get firstUnreadBox() {
    const id = this.unread.firstUnreadId;
    return id === undefined ? undefined : this.view?.boxOf(this.entries.headingOf(id)!);
  }

  /** Works out what the reader sees: whether they follow the end, what is read now, and what floats over the messages. */
  private look(): void {
    const { view, model, follower } = this;
    if (!view || !this.hasOpened) return;
    if (this.hasToFollow) this.followNew();
    // The first new message has reached the top.
    else if (view.isOnScreen && !view.isMoving && this.distanceToEnd > bottom.seen) this.stand();
    const isWatchedComing = isWatched(view) && follower.isFollowing;
    // The line comes with other rows, and they with messages that nobody was told of yet.
    if (this.unread.follow({ isWatchedComing })) {
      this.onModel();
      return;
    }
    const inView = model.hasUnseen ? view.rowsInView : [];
    const seen = this.see(isWatched(view) && !this.showsStandIn ? inView : []);
    const hasSeenNewest = !model.hasUnseen || seen.includes(model.window.newestVisible?.id ?? 0);
    if (this.isAtEnd && (hasSeenNewest || !follower.isFollowing)) follower.follow();
    if (this.updateFloating(view, this.messagesIn(inView))) this.notifyListeners();
  }

  private see(inView: readonly RowAnchor[]): readonly number[] {
    const isMovedByHand = this.view!.isUserScrolling;
    const isComing = this.follower.firstNew !== undefined;
    const seen = this.messagesIn(this.sight.look(inView, { isMovedByHand, isComing }));
    if (seen.length > 0) this.model.see(seen);
    return seen;
  }

  private messagesIn(rows: readonly RowAnchor[]): readonly number[] {
    return rows.flatMap(({ row }) => this.entries.messagesIn(row));
  }

  /** What comes from now on doesn't move the reader. */
  private stand(): void {
    this.follower.stand();
    this.hasToFollow = false;
  }

  /** False when nothing changed. */
  private updateFloating(view: TranscriptView, inView: readonly number[]): boolean {
    const floating = floatingOver(this.model, {
      view,
      distanceToEnd: this.distanceToEnd,
      reach: this.openAtLatest ? bottom.reached : bottom.near,
      isJumping: this.jump !== undefined || this.showsStandIn,
      isBelowUnread:
        this.unread.beyond === "older" ||
        (this.unread.firstUnreadId ?? Number.POSITIVE_INFINITY) < (inView[0] ?? 0),
    });
    if (shallowEqual(floating, this.floating)) return false;
    this.floating = floating;
    return true;
  }
}
