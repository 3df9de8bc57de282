import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { lifecycleState, listenToLifecycle } from "../../../platform/AppLifecycle.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { MessageSelection } from "../../selection/MessageSelection.ts";
import type { TranscriptPlace } from "../../transcript/TranscriptPlace.ts";
import { AdPlaces, type ScreenRow, type TranscriptAds } from "./AdPlaces.ts";
import { EdgeLoader } from "./EdgeLoader.ts";
import { EntryList } from "./EntryList.ts";
import { type MessagePlace, openingPlace, targetShare, unreadPlace } from "./openingPlace.ts";
import type { SessionPlace } from "./SessionPlaces.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** All in layout pixels from the end of the transcript. */
const bottom = { reached: 24, jumps: 48, follows: 72, read: 80, hidden: 120, keyboard: 260 };
/** History that lies on this device is there sooner. */
const seedDelay = 150;
/** What lies above it is covered, in layout pixels. */
const pinnedBarFoot = 60;
const duration = { follow: 160, unread: 300, reveal: 220, pinned: 140 };

interface ChatViewStateOptions {
  /** The message that the chat was opened at. */
  readonly initialMessageId?: number;
  readonly leftAt?: SessionPlace;
  readonly openAtLatest: boolean;
  /** Told whenever the reader or the rows moved. */
  readonly onPlace?: (place: SessionPlace | undefined) => void;
  /** What a channel shows between its posts. */
  readonly ads?: TranscriptAds;
}

/** What the conversation's screen keeps beside its model: where the reader is, and what floats over the messages. */
export class ChatViewState extends ChangeNotifier {
  readonly selection: MessageSelection;
  private readonly entries: EntryList;
  private readonly ads: AdPlaces | undefined;
  private readonly edges: EdgeLoader;
  private readonly subscriptions = new DisposableStore();
  private view: TranscriptView | null = null;
  private lastPlace: TranscriptPlace | undefined;

  /** The first place was shown. */
  isPlaced = false;
  /** What is shown stands in for the place that the chat was opened for. */
  private isAwaitingPlace = false;
  private readonly seedTimer: ReturnType<typeof setTimeout>;
  /** The first history takes its time. */
  private isSlow = false;
  /** The newest message that was read when the chat was opened with unread ones. */
  private readUpTo: number | undefined;
  /** The reader belongs to the first unread message, which lies before the window. */
  private isSeekingUnread = false;
  private lastCount = 0;
  private lastNewestId = 0;
  /** The user asked for the newest messages, whatever lies before them. */
  private hasReturned = false;
  /** The window is being replaced; this is where the reader wants to be in the new one. */
  private isReturning = false;

  /** The reader's last step led to older messages. */
  isMovingUp = false;
  showJumpToBottom = false;
  /** What the banner counts; 0 hides it. */
  bannerCount = 0;
  private newMessageCount = 0;
  private unreadAcknowledged = false;

  constructor(
    readonly model: ChatViewModel,
    private readonly options: ChatViewStateOptions,
  ) {
    super();
    this.selection = new MessageSelection(model);
    this.entries = new EntryList(model);
    if (options.ads)
      this.ads = this.subscriptions.add(new AdPlaces(options.ads, model, () => this.onModel()));
    this.edges = new EdgeLoader(model, () => this.view);
    this.subscriptions.add(model.addListener(() => this.onModel()));
    this.subscriptions.add(listenToLifecycle(() => this.look()));
    this.seedTimer = setTimeout(() => {
      this.isSlow = true;
      this.showSeed();
    }, seedDelay);
  }

  get openAtLatest(): boolean {
    return this.options.openAtLatest;
  }

  get rows(): readonly ScreenRow[] {
    return this.ads?.rows ?? this.entries.rows;
  }

  /** False when nothing changed. The view is given when the reader has seen the rows in it. */
  private updateRows(seenIn?: TranscriptView | null): boolean {
    const isOther = this.entries.update(this.dividerId());
    return this.ads?.update(this.entries.rows, seenIn) ?? isOther;
  }

  /** An ad after the newest message is nothing that anybody has to reach. */
  private get distanceToEnd(): number {
    const { view, ads } = this;
    return view ? Math.max(0, view.distanceToEnd - (ads?.footHeight(view) ?? 0)) : 0;
  }

  /** For the list's `ref`. */
  readonly attach = (view: TranscriptView | null): void => {
    if (!view) this.lastPlace = this.view?.place;
    this.view = view;
    if (!view) return;
    // The same conversation in another layout.
    if (this.isPlaced && this.lastPlace) view.show(this.lastPlace);
    this.onModel();
  };

  /** Where the reader is, for the next time; nothing at the end. */
  get leftAt(): SessionPlace | undefined {
    if (!this.isPlaced || !this.view || this.view.place === "end") return undefined;
    const { place } = this.view;
    const messageId = this.entries.messageAt(this.ads?.nextTo(place.row) ?? place.row);
    const row = this.view.boxOf(place.row);
    const message = messageId && this.view.boxOf(this.entries.keyOf(messageId)!);
    // Other rows may have moved already, when the layout changes and the chat closes for that.
    return row && message ? { messageId, top: place.top + message.top - row.top } : undefined;
  }

  override dispose(): void {
    clearTimeout(this.seedTimer);
    this.subscriptions.dispose();
    this.edges.dispose();
    this.selection.dispose();
    super.dispose();
  }

  // What the user does

  /** The list moved, by the user or under them. */
  readonly onMove = (byUser: boolean): void => {
    if (!this.isPlaced || !this.view) return;
    if (byUser) {
      this.isSeekingUnread = false;
      this.stay();
      this.edges.follow();
      this.turn(this.view.isMovingUp);
    } else if (!this.isAwaitingPlace) this.edges.fill(this.isSeekingUnread);
    this.options.onPlace?.(this.leftAt);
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
    this.isAwaitingPlace = false;
    this.model.stay();
  }

  private goToLatest(): void {
    this.stay();
    this.hasReturned = true;
  }

  readonly returnToLatest = async (): Promise<void> => {
    if (this.isReturning) return;
    this.goToLatest();
    if (!this.model.hasNewerMessages) {
      this.newMessageCount = 0;
      this.unreadAcknowledged = true;
      this.scrollToBottom();
      this.look();
      this.markRead();
      return;
    }
    this.isReturning = true;
    try {
      await this.model.loadLatestHistory();
    } finally {
      this.isReturning = false;
    }
  };

  readonly jumpToFirstUnread = (): void => {
    this.newMessageCount = 0;
    this.unreadAcknowledged = true;
    this.stay();
    this.showUnread(duration.unread);
    this.look();
  };

  /** Brings a message into view, loading what lies around it when needed. */
  async scrollToMessage(messageId: number, { isPinned = false } = {}): Promise<void> {
    if (this.entries.keyOf(messageId) === undefined) {
      // The model names the message once its surroundings are there.
      await this.model.loadAroundMessage(messageId);
      return;
    }
    const box = this.view?.boxOf(this.entries.keyOf(messageId)!);
    const isSeen = box && box.top >= pinnedBarFoot && box.bottom <= this.view!.height;
    if (isPinned && isSeen) return;
    this.stay();
    this.show({ messageId, share: targetShare }, isPinned ? duration.pinned : duration.reveal);
  }

  /** The on-screen keyboard takes another height. */
  readonly keyboardChanged = (grew: boolean): void => {
    if (grew || (this.view && this.distanceToEnd <= bottom.keyboard)) this.view?.show("end");
  };

  // What the model tells

  private onModel(): void {
    const { model } = this;
    const isDue = this.isPlaced ? this.isAwaitingPlace && !model.isAwaitingPlace : model.isInitialLoadDone;
    if (isDue && this.view) this.open();
    if (!this.isPlaced && this.isSlow) this.showSeed();
    if (isDue || !this.isPlaced) return;
    const { distanceToEnd } = this;
    const { isUserScrolling = false } = this.view ?? {};
    const isOther = this.updateRows(this.view);
    const target = model.consumePendingScrollToId();
    const isOlder = model.consumeRestoreTop() !== undefined || model.isLoadingNewer;
    const newest = model.window.newestVisible;
    if (target !== undefined) this.show({ messageId: target, share: targetShare });
    else if (this.isReturning && isOther) this.showLatest();
    else if (this.isSeekingUnread && !this.isBoundaryMissing) this.showUnread();
    else if (newest && model.messages.length !== this.lastCount && newest.id > this.lastNewestId && !isOlder)
      this.takeNew(newest, distanceToEnd, isUserScrolling);
    this.remember();
    // Until other rows are drawn, the view's measures are those of the old ones; it tells when it moved.
    if (isOther) this.notifyListeners();
    else this.look();
  }

  /** The first history is there: shows the right place of it at once. */
  private open(): void {
    const { model, options } = this;
    this.isPlaced = true;
    this.isAwaitingPlace = model.isAwaitingPlace;
    model.consumePendingScrollToId();
    model.consumeRestoreTop();
    if (model.unreadCount > 0) this.readUpTo = model.lastReadInboxMessageId;
    this.updateRows();
    const place = openingPlace({
      messages: model.messages,
      targetId: options.initialMessageId,
      leftAt: options.leftAt,
      openAtLatest: options.openAtLatest,
      firstUnreadId: this.dividerId(),
      unreadCount: model.unreadCount,
      lastReadId: model.lastReadInboxMessageId,
      hasNewerMessages: model.hasNewerMessages,
    });
    this.show(place);
    this.isSeekingUnread = place === "end" && !options.openAtLatest && this.isBoundaryMissing;
    if (this.isAwaitingPlace) this.isSeekingUnread = false;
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
    if (!this.isPlaced && isRead && this.updateRows()) this.notifyListeners();
  }

  private showUnread(time = 0): void {
    this.isSeekingUnread = false;
    const id = this.firstUnreadId(this.readUpTo ?? this.model.lastReadInboxMessageId);
    this.show(id === undefined ? "end" : unreadPlace(id), time);
  }

  private remember(): void {
    const { messages, window } = this.model;
    this.lastCount = messages.length;
    this.lastNewestId = window.newestVisible?.id ?? this.lastNewestId;
  }

  /** A message arrived: follows it when the reader is at the end, or counts it. */
  private takeNew(newest: ChatMessage, distanceToEnd: number, isUserScrolling: boolean): void {
    const isNear = distanceToEnd <= bottom.follows;
    if (newest.isOutgoing || (isNear && !isUserScrolling && !this.model.hasNewerMessages)) {
      this.newMessageCount = 0;
      if (newest.isOutgoing) this.goToLatest();
      // The row itself comes with the next picture.
      requestAnimationFrame(() => this.scrollToBottom());
    } else if (!isNear && !newest.isService) {
      this.newMessageCount += 1;
      this.unreadAcknowledged = false;
    }
  }

  private turn(isMovingUp: boolean): void {
    if (isMovingUp === this.isMovingUp) return;
    this.isMovingUp = isMovingUp;
    this.notifyListeners();
  }

  private showLatest(): void {
    this.newMessageCount = 0;
    this.unreadAcknowledged = true;
    this.view?.show("end");
    this.markRead();
  }

  private scrollToBottom(): void {
    const { view } = this;
    if (view) view.show("end", { duration: view.distanceToEnd < bottom.jumps ? 0 : duration.follow });
  }

  private show(place: MessagePlace | "end", time = 0): void {
    if (place === "end") {
      this.view?.show("end", { duration: time });
      return;
    }
    const withHeading = "share" in place && place.withHeading;
    const row = withHeading ? this.entries.headingOf(place.messageId) : this.entries.keyOf(place.messageId);
    const top = "top" in place ? place.top : place.share * (this.view?.height ?? 0);
    if (row) this.view?.show({ row, top }, { duration: time });
  }

  // What is unread

  /** The message that the divider stands above; it stays there for as long as the chat is open. */
  private dividerId(): number | undefined {
    return this.readUpTo === undefined || this.isBoundaryMissing
      ? undefined
      : this.firstUnreadId(this.readUpTo);
  }

  private firstUnreadId(readUpTo: number): number | undefined {
    return this.model.messages.find(
      ({ id, isOutgoing, isService }) => id > readUpTo && !isOutgoing && !isService,
    )?.id;
  }

  /** The oldest unread message may lie before the window. */
  private get isBoundaryMissing(): boolean {
    const first = this.model.messages[0];
    const { readUpTo = 0, model } = this;
    return readUpTo > 0 && !!first && first.id > readUpTo && model.hasMoreOlder;
  }

  /** Unread messages lie before the window: reaching its end doesn't mean that anybody saw them. */
  private get skipsUnread(): boolean {
    const { unreadCount, lastReadInboxMessageId: lastRead, allMessages, hasMoreOlder } = this.model;
    const [first] = allMessages;
    return !this.hasReturned && unreadCount > 0 && lastRead > 0 && hasMoreOlder && first!.id > lastRead;
  }

  /** Nobody reads what is covered, or in a window that they left; once the user is back, this is asked again. */
  private markRead(): void {
    if (this.view?.isOnScreen && lifecycleState() === "resumed") void this.model.markLoadedMessagesRead();
  }

  /** Works out what floats over the messages, and whether they are read now. */
  private look(): void {
    const { view, model } = this;
    if (!view) return;
    const { distanceToEnd } = this;
    const isAttached = !model.hasNewerMessages;
    if (isAttached && distanceToEnd <= bottom.read) {
      this.newMessageCount = 0;
      if (!this.openAtLatest || distanceToEnd <= bottom.reached) this.unreadAcknowledged = true;
      const isInPlace = model.messages.length > 0 && !this.isAwaitingPlace;
      if (isInPlace && (this.openAtLatest || !this.skipsUnread)) this.markRead();
    }
    const isAtEnd = isAttached && distanceToEnd <= bottom.reached;
    const showJumpToBottom = !isAtEnd && (!isAttached || distanceToEnd > bottom.hidden);
    const isBannerDue =
      !this.unreadAcknowledged && !isAtEnd && (this.openAtLatest || distanceToEnd > bottom.read);
    // Telegram counts the new ones among the unread.
    const bannerCount = isBannerDue ? Math.max(model.unreadCount, this.newMessageCount) : 0;
    if (showJumpToBottom === this.showJumpToBottom && bannerCount === this.bannerCount) return;
    this.showJumpToBottom = showJumpToBottom;
    this.bannerCount = bannerCount;
    this.notifyListeners();
  }
}
