import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { shallowEqual } from "../../../base/useSelector.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { lifecycleState, listenToLifecycle } from "../../../platform/AppLifecycle.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { MessageSelection } from "../../selection/MessageSelection.ts";
import type { ScrollAnchor } from "../../transcript/ScrollAnchor.ts";
import { AdSlots, type TranscriptAds } from "./AdSlots.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";
import { EdgeLoader } from "./EdgeLoader.ts";
import { EndRows, type ScreenRow } from "./EndRows.ts";
import { EntryList } from "./EntryList.ts";
import { type Floating, floatingOver } from "./floatingOver.ts";
import { openConversations } from "./openConversations.ts";
import { type OpeningAnchor, openingAnchor, targetShare, unreadAnchor } from "./openingAnchor.ts";
import type { TranscriptView } from "./TranscriptView.ts";
import { UnreadLine } from "./UnreadLine.ts";

/** All in layout pixels from the end of the transcript. */
const bottom = { reached: 24, jumps: 48, follows: 72, read: 80, keyboard: 260 };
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

interface Arrival {
  readonly isOwn: boolean;
  /** It was already to be shown, but another page covers the chat. */
  isWaiting?: boolean;
}

/** What the conversation's screen keeps beside its model: where the reader is, and what floats over the messages. */
export class ChatViewState extends ChangeNotifier {
  readonly selection: MessageSelection;
  private readonly entries: EntryList;
  private readonly ends: EndRows;
  private readonly ads: AdSlots | undefined;
  private readonly edges: EdgeLoader;
  private readonly unread: UnreadLine;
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
  /** The reader belongs to the first unread message, which lies before the window. */
  private isSeekingUnread = false;
  private lastCount = 0;
  private lastNewestId = 0;
  /** A message that is about to come into view. */
  private arrival: Arrival | undefined;
  /** What the reader asked for and isn't loaded yet. */
  private jump: object | undefined;
  /** They asked for the newest messages. */
  private isReturning = false;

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
    return this.isWatched && !this.model.hasNewerMessages && this.distanceToEnd <= bottom.read;
  }

  /** Where the reader is, for the next time; nothing at the end. */
  get leftAt(): MessageAnchor | undefined {
    if (!this.hasOpened || !this.view || this.view.anchor === "end") return undefined;
    const { anchor } = this.view;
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
      this.isSeekingUnread = false;
      this.stay();
      this.edges.follow();
      this.turn(this.view.isMovingUp);
    } else if (!this.showsStandIn) this.edges.fill(this.isSeekingUnread);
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

  /** The user reads on where they are: no late answer takes them elsewhere. */
  private stay(): void {
    this.showsStandIn = false;
    this.model.stay();
  }

  /** The button that tells of unread messages further down skips none of them, but for one that is higher than the view. */
  readonly readOn = (): Promise<void> => {
    const { top = Number.POSITIVE_INFINITY } = this.firstUnreadBox ?? {};
    const isAhead =
      this.unread.beyond === "newer" || (this.isLongUnread && top > targetShare * this.view!.height);
    return isAhead ? this.jumpToFirstUnread() : this.returnToLatest();
  };

  readonly returnToLatest = async (): Promise<void> => {
    if (this.isReturning) return;
    this.stay();
    this.isSeekingUnread = false;
    if (!this.model.hasNewerMessages) this.scrollToBottom();
    else {
      this.isReturning = true;
      const hasCome = await this.load(() => this.model.loadLatestHistory());
      this.isReturning = false;
      if (!hasCome) return;
    }
    // Whoever wants to see the newest messages has done with the others.
    await this.model.markLoadedMessagesRead();
  };

  readonly jumpToFirstUnread = async (): Promise<void> => {
    this.stay();
    if (this.unread.beyond) {
      this.isSeekingUnread = true;
      const { lastReadInboxMessageId } = this.model;
      await this.load(() => this.model.loadAroundMessage(lastReadInboxMessageId, { scrollToTarget: false }));
      // Unless another jump began meanwhile.
      if (!this.jump) this.isSeekingUnread = false;
    } else this.showUnread(duration.unread);
  };

  /** Brings a message into view, loading what lies around it when needed. */
  async scrollToMessage(messageId: number, { isPinned = false } = {}): Promise<void> {
    if (this.entries.keyOf(messageId) === undefined) {
      // The model names the message once its surroundings are there.
      const isThere = await this.load(() => this.model.loadAroundMessage(messageId));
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
  private async load(fetch: () => Promise<boolean>): Promise<boolean | undefined> {
    const jump = {};
    this.jump = jump;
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
        this.look();
      }
    }
  }

  /** The on-screen keyboard takes another height. */
  readonly keyboardChanged = (grew: boolean): void => {
    if (grew || (this.view && this.distanceToEnd <= bottom.keyboard)) this.view?.show("end");
  };

  // What the model tells

  private onModel(): void {
    const { model } = this;
    const isDue = this.hasOpened ? this.showsStandIn && !model.showsStandIn : model.isInitialLoadDone;
    if (isDue && this.view) this.open();
    if (!this.hasOpened && this.isSlow) this.showSeed();
    if (isDue || !this.hasOpened) return;
    const { distanceToEnd } = this;
    const { isUserScrolling = false } = this.view ?? {};
    const isOther = this.updateRows(this.view);
    const target = model.consumePendingScrollToId();
    const newest = model.window.newestVisible;
    const hasMore = model.messages.length !== this.lastCount && !model.isExtending;
    if (target !== undefined) this.show({ messageId: target, share: targetShare });
    else if (this.isReturning && isOther) this.view?.show("end");
    else if (this.isSeekingUnread && !this.unread.beyond) this.showUnread();
    else if (newest && hasMore && newest.id > this.lastNewestId)
      this.takeNew(newest, distanceToEnd, isUserScrolling);
    this.remember();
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
    this.isSeekingUnread =
      anchor === "end" && !options.openAtLatest && !this.showsStandIn && this.unread.beyond === "older";
    this.remember();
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
    this.isSeekingUnread = false;
    const id = this.unread.firstUnreadId;
    this.show(id === undefined ? "end" : unreadAnchor(id), time);
  }

  private remember(): void {
    const { messages, window } = this.model;
    this.lastCount = messages.length;
    this.lastNewestId = window.newestVisible?.id ?? this.lastNewestId;
  }

  /** A message arrived: follows it when the reader is at the end. */
  private takeNew(newest: ChatMessage, distanceToEnd: number, isUserScrolling: boolean): void {
    const { model } = this;
    const isNear = distanceToEnd <= bottom.follows && !isUserScrolling && !model.hasNewerMessages;
    if (!newest.isOutgoing && !isNear) return;
    if (newest.isOutgoing) {
      this.stay();
      this.jump = undefined;
      this.isSeekingUnread = false;
    }
    this.arrival = { isOwn: newest.isOutgoing };
    // The row itself comes with the next picture.
    requestAnimationFrame(() => this.followArrival());
  }

  private followArrival(): void {
    const { arrival, view } = this;
    if (!arrival) return;
    // A covered list has no heights.
    arrival.isWaiting = !view?.isOnScreen;
    if (arrival.isWaiting) return;
    this.arrival = undefined;
    // What nobody has seen doesn't go by: the first of it stays in view.
    if (!arrival.isOwn && this.isLongUnread) this.showUnread(this.isWatched ? duration.follow : 0);
    else {
      this.scrollToBottom();
      // What will be in view in a moment needn't count until then.
      if (arrival.isOwn || this.isWatched) void this.model.markLoadedMessagesRead();
    }
  }

  private turn(isMovingUp: boolean): void {
    if (isMovingUp === this.isMovingUp) return;
    this.isMovingUp = isMovingUp;
    this.notifyListeners();
  }

  private scrollToBottom(): void {
    const { view } = this;
    if (view) view.show("end", { duration: view.distanceToEnd < bottom.jumps ? 0 : duration.follow });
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

  /** Nobody reads what is covered, or in a window that they left. */
  private get isWatched(): boolean {
    return !!this.view?.isOnScreen && lifecycleState() === "resumed";
  }

  /** The end can't be shown without the first unread message leaving the view. */
  private get isLongUnread(): boolean {
    const { view, firstUnreadBox: box, model } = this;
    if (!view || this.unread.firstUnreadId === undefined) return false;
    return !box || model.hasNewerMessages || box.top < view.distanceToEnd;
  }

  /** Where it stands, with what is said above it, if it is drawn. */
  private get firstUnreadBox() {
    const id = this.unread.firstUnreadId;
    return id === undefined ? undefined : this.view?.boxOf(this.entries.headingOf(id)!);
  }

  /** The messages whose end the reader has in view, the oldest first. */
  private get inView(): readonly number[] {
    return this.view?.rowsInView.flatMap((row) => this.entries.messagesIn(row)) ?? [];
  }

  /** Works out what floats over the messages, and what is read now. */
  private look(): void {
    const { view, model } = this;
    if (!view || !this.hasOpened) return;
    if (this.arrival?.isWaiting) this.followArrival();
    const isAttached = !model.hasNewerMessages;
    const inView = model.hasUnseen ? this.inView : [];
    if (this.isWatched && !this.showsStandIn) {
      if (this.openAtLatest && isAttached && this.distanceToEnd <= bottom.read)
        void model.markLoadedMessagesRead();
      else if (model.hasUnseen) model.see(inView);
    }
    // What is followed will be seen in a moment.
    const isArriving =
      this.arrival !== undefined || (view.anchor === "end" && this.distanceToEnd > bottom.reached);
    // The line comes with other rows, and they with messages that nobody was told of yet.
    if (!(this.isWatched && isArriving) && this.unread.follow()) this.onModel();
    else if (this.updateFloating(view, inView)) this.notifyListeners();
  }

  /** False when nothing changed. */
  private updateFloating(view: TranscriptView, inView: readonly number[]): boolean {
    const floating = floatingOver(this.model, {
      view,
      distanceToEnd: this.distanceToEnd,
      reach: this.openAtLatest ? bottom.reached : bottom.read,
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
