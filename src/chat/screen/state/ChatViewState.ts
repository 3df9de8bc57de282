import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../../base/Disposable.ts";
import { shallowEqual } from "../../../base/useSelector.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { currentLocalization } from "../../../l10n/currentLocalization.ts";
import { listenToLifecycle } from "../../../platform/AppLifecycle.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { MessageSelection } from "../../selection/MessageSelection.ts";
import type { RowInView, ScrollAnchor } from "../../transcript/ScrollAnchor.ts";
import type { TranscriptAds } from "./AdSlots.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";
import { EdgeLoader } from "./EdgeLoader.ts";
import { EndFollower } from "./EndFollower.ts";
import type { ScreenRow } from "./EndRows.ts";
import { type Floating, floatingOver } from "./floatingOver.ts";
import { isWatched } from "./isWatched.ts";
import { Jumps } from "./Jumps.ts";
import { openConversations } from "./openConversations.ts";
import { openingAnchor } from "./openingAnchor.ts";
import { ShownMessages } from "./ShownMessages.ts";
import { Sight } from "./Sight.ts";
import type { TranscriptView } from "./TranscriptView.ts";
import { UnreadLine } from "./UnreadLine.ts";

/** History that lies on this device is there sooner. */
const seedDelay = 150;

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
  readonly jumps: Jumps;
  private readonly shown: ShownMessages;
  private readonly edges: EdgeLoader;
  private readonly unread: UnreadLine;
  private readonly follower: EndFollower;
  private readonly sight = new Sight(() => this.look());
  private readonly subscriptions = new DisposableStore();
  private lastAnchor: ScrollAnchor | undefined;

  /** The first history was shown. */
  hasOpened = false;
  /** What is shown stands in for what the chat was opened for. */
  private showsStandIn = false;
  private readonly seedTimer: ReturnType<typeof setTimeout>;
  /** The first history takes its time. */
  private isSlow = false;
  private newestId = 0;

  /** The reader's last step led to older messages. */
  isMovingUp = false;
  floating: Floating = { showsJump: false, unread: undefined, unreadCount: 0, awaited: "jump" };

  constructor(
    readonly model: ChatViewModel,
    private readonly options: ChatViewStateOptions,
  ) {
    super();
    this.selection = new MessageSelection(model);
    this.shown = new ShownMessages(model, options.ads, () => this.onModel());
    this.unread = new UnreadLine(model);
    this.follower = new EndFollower(this.shown);
    this.edges = new EdgeLoader(model, () => this.view);
    this.jumps = new Jumps(model, this.shown, this.unread, {
      onLeave: () => {
        this.stay();
        this.follower.stand();
      },
      onNewest: () => this.follower.follow(),
      onWait: () => this.look(),
    });
    this.subscriptions.add(model.addListener(() => this.onModel()));
    this.subscriptions.add(currentLocalization.addListener(() => this.onModel()));
    this.subscriptions.add(listenToLifecycle(() => this.look()));
    const open = openConversations(model.account.td);
    open.add(this);
    this.subscriptions.addCallback(() => open.delete(this));
    this.seedTimer = setTimeout(() => {
      this.isSlow = true;
      this.showSeed();
    }, seedDelay);
  }

  override dispose(): void {
    clearTimeout(this.seedTimer);
    this.subscriptions.dispose();
    this.jumps.cancel();
    this.edges.dispose();
    this.sight.dispose();
    this.shown.dispose();
    this.selection.dispose();
    super.dispose();
  }

  get openAtLatest(): boolean {
    return this.options.openAtLatest;
  }

  get rows(): readonly ScreenRow[] {
    return this.shown.rows;
  }

  private get view(): TranscriptView | null {
    return this.shown.view;
  }

  /** For the list's `ref`. */
  readonly attach = (view: TranscriptView | null): void => {
    if (!view) this.lastAnchor = this.view?.anchor;
    this.shown.view = view;
    if (!view) return;
    // The same conversation in another layout.
    if (this.hasOpened && this.lastAnchor) view.show(this.lastAnchor);
    this.onModel();
  };

  /** The user has the newest messages before them. */
  get showsEnd(): boolean {
    return isWatched(this.view) && this.shown.hasEndInView;
  }

  // What the user does

  /** Arrow and page keys move in the messages from here on. */
  readonly focusMessages = (): void => {
    this.view?.focusList();
  };

  /** The list moved, by the user or under them. */
  readonly onMove = (byUser: boolean): void => {
    const { view, shown, jumps } = this;
    if (!this.hasOpened || !view) return;
    if (byUser) {
      jumps.rest();
      this.stay();
      if (shown.hasEndInView) this.follower.arrive();
      else if (view.isMovingUp) this.follower.stand();
      this.edges.follow();
      this.turn(view.isMovingUp);
    } else if (!this.showsStandIn) this.edges.fill(jumps.isSeekingUnread);
    this.options.onAnchor?.(shown.anchor);
    this.look();
  };

  /** Begins to select with a message; an album is taken as a whole. */
  select(messageId: number): void {
    const [first = messageId, ...others] = this.shown.entries.messagesWith(messageId);
    this.selection.begin(first, ...others);
  }

  /** The message that lies across an edge of the view, or next to it. */
  messageAtEdge(edge: "top" | "bottom"): number | undefined {
    return this.shown.atEdge(edge);
  }

  /** The user reads on from here: no late answer takes them elsewhere. */
  private stay(): void {
    this.showsStandIn = false;
    this.model.stay();
  }

  private turn(isMovingUp: boolean): void {
    if (isMovingUp === this.isMovingUp) return;
    this.isMovingUp = isMovingUp;
    this.notifyListeners();
  }

  /** The on-screen keyboard takes another height. */
  readonly keyboardChanged = (): void => {
    if (this.shown.hasEndInView) this.shown.show("end");
  };

  // What the model tells

  private onModel(): void {
    const { model, jumps } = this;
    const isDue = this.hasOpened ? this.showsStandIn && !model.showsStandIn : model.isInitialLoadDone;
    if (isDue && this.view) this.open();
    if (!this.hasOpened && this.isSlow) this.showSeed();
    if (isDue || !this.hasOpened) return;
    const isOther = this.shown.update(this.unread.messageId, this.view);
    if (!jumps.arrive(isOther)) this.takeNew();
    this.newestId = Math.max(this.newestId, this.shown.newestId);
    // Until other rows are drawn, the view's measures are those of the old ones; it tells when it moved.
    if (isOther) this.notifyListeners();
    else this.look();
  }

  private takeNew(): void {
    const { model, newestId, jumps } = this;
    const newest = model.window.newestVisible;
    if (!newest || newest.id <= newestId) return;
    // It had another id when it was written.
    const isJustWritten = newest.isSending && model.rowKey(newest.id) > newestId;
    // What the user sends from elsewhere doesn't lead them away here. A form that they filled in may still cover this.
    const isHere = isWatched(this.view) || model.isSentHere(newest.id);
    if (!isJustWritten || !isHere) this.follower.take();
    else {
      jumps.cancel();
      void jumps.toNewest();
    }
  }

  /** The first history is there: shows the right part of it at once. */
  private open(): void {
    const { model, options, shown, unread, jumps } = this;
    const { initialMessageId, leftAt } = options;
    // Whoever has said something by now wants to see it.
    const openAtLatest = options.openAtLatest || model.hasSent;
    this.hasOpened = true;
    this.showsStandIn = model.showsStandIn;
    // The message itself may be deleted.
    const foundId = model.consumePendingScrollToId();
    if (initialMessageId !== undefined && foundId !== undefined && foundId !== initialMessageId)
      showToast("messageReplyDeleted");
    unread.follow();
    shown.update(unread.messageId);
    const usual = openingAnchor({
      messages: model.messages,
      targetId: initialMessageId && (foundId ?? initialMessageId),
      leftAt: leftAt && { ...leftAt, messageId: foundId ?? leftAt.messageId },
      openAtLatest,
      firstUnreadId: unread.messageId,
      unreadCount: model.unreadCount,
      lastReadId: model.lastReadInboxMessageId,
      hasNewerMessages: model.hasNewerMessages,
    });
    const anchor = model.hasSent ? "end" : usual;
    shown.show(anchor);
    this.newestId = shown.newestId;
    if (anchor === "end" && !this.showsStandIn) {
      if (!openAtLatest) jumps.seekUnread();
      // Whoever wants that has done with the others.
      else if (isWatched(this.view)) void jumps.toNewest();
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
    if (!this.hasOpened && isRead && this.shown.update(undefined)) this.notifyListeners();
  }

  // What the user sees

  /** Works out whether they follow the end, what is read now, and what floats over the messages. */
  private look(): void {
    const { view, model, follower, shown } = this;
    if (!view || !this.hasOpened) return;
    follower.look();
    const isWatchedComing = isWatched(view) && follower.isFollowing;
    // The line comes with other rows, and they with messages that nobody was told of yet.
    if (this.unread.follow({ isWatchedComing })) {
      this.onModel();
      return;
    }
    // What was read before is looked at again only where the reader's hand rests.
    const inView = model.hasUnseen || !view.isUserScrolling ? view.rowsInView : [];
    const seen = this.see(isWatched(view) && !this.showsStandIn ? inView : []);
    const hasSeenNewest = !model.hasUnseen || seen.includes(shown.newestId);
    if (shown.hasEndInView) follower.rest(hasSeenNewest);
    if (this.updateFloating(view, shown.messagesIn(inView.map(({ row }) => row)))) this.notifyListeners();
  }

  private see(inView: readonly RowInView[]): readonly number[] {
    const { shown, sight, follower } = this;
    const surroundings = { rows: shown.rows, view: this.view!, isComing: follower.firstNew !== undefined };
    const seen = shown.messagesIn(sight.look(inView, surroundings));
    if (seen.length > 0) this.model.see(seen);
    return seen;
  }

  /** False when nothing changed. */
  private updateFloating(view: TranscriptView, [firstInView = 0]: readonly number[]): boolean {
    const { unread, jumps, model, shown } = this;
    const floating = floatingOver(model, {
      view,
      distanceToEnd: shown.distanceToEnd,
      openAtLatest: this.openAtLatest,
      isJumping: jumps.isWaiting || this.showsStandIn,
      isBelowUnread:
        unread.beyond === "older" || (unread.firstUnreadId ?? Number.POSITIVE_INFINITY) < firstInView,
    });
    if (shallowEqual(floating, this.floating)) return false;
    this.floating = floating;
    return true;
  }
}
