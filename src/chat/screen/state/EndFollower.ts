import type { RowAnchor } from "../../transcript/ScrollAnchor.ts";
import type { TranscriptView } from "./TranscriptView.ts";

const glideMs = 160;
/** So near to the end, in layout pixels, it was reached. */
const reached = 24;

/** What the reader has before them, as far as that concerns its end. */
export interface FollowedMessages {
  readonly view: TranscriptView | null;
  readonly isNearEnd: boolean;
  /** 0 while there is none. */
  readonly newestId: number;
  /** The next message that is shown. */
  nextAfter(messageId: number): number | undefined;
  /** Where the first new message stands with what was read before it. */
  placeBelowRead(messageId: number): RowAnchor;
}

/**
 * Whoever has the end of a conversation before them follows it: new messages come in until the first that came since
 * reaches the top. Everybody else stands where they read, whatever comes.
 */
export class EndFollower {
  /** The newest message when the reader last saw the end; undefined while they stand. */
  private sawTo: number | undefined;
  /** Messages came while the reader's hand was on the view: they follow once it rests. */
  private isDue = false;

  constructor(private readonly shown: FollowedMessages) {}

  get isFollowing(): boolean {
    return this.sawTo !== undefined;
  }

  /** The reader sees the end, or went there. */
  follow(): void {
    const { view, newestId } = this.shown;
    this.sawTo = newestId;
    // In a lower view, too, they stay at the end, and not at what led them there.
    if (view && view.anchor !== "end" && view.distanceToEnd < 1) view.show("end");
  }

  /** Takes the reader to the end, softly. */
  lead(): void {
    this.shown.view?.show("end", { duration: glideMs });
    this.follow();
  }

  /** The end is in view: once nothing moves, the reader has it before them. */
  rest(hasSeenNewest: boolean): void {
    if (!this.shown.view?.isMoving && (hasSeenNewest || !this.isFollowing)) this.follow();
  }

  /** The reader moved by their own hand, and has the end before them: wherever they come from, they follow from there. */
  arrive(): void {
    if (!this.isFollowing || (this.shown.view?.distanceToEnd ?? 0) <= reached) this.follow();
  }

  stand(): void {
    this.sawTo = undefined;
    this.isDue = false;
  }

  /** The first message that came since the reader saw the end: it stays in view. */
  get firstNew(): number | undefined {
    return this.sawTo === undefined ? undefined : this.shown.nextAfter(this.sawTo);
  }

  /** Messages came: leads the reader to them. */
  take(): void {
    const { shown, firstNew } = this;
    const { view } = shown;
    if (!view || firstNew === undefined) return;
    this.isDue = view.isUserScrolling || view.isAiming;
    if (this.isDue) return;
    const place = shown.placeBelowRead(firstNew);
    // The list brings the row there as more comes below it.
    const led = view.anchor !== "end" && view.anchor.row === place.row ? view.anchor : undefined;
    const wanted = led ?? place;
    // Nobody is led back up.
    const isThere = (view.boxOf(place.row)?.top ?? Number.POSITIVE_INFINITY) < wanted.top + 1;
    if (!isThere) view.show(wanted, { duration: glideMs });
  }

  /** To be called whenever the view may have moved. */
  look(): void {
    const { shown } = this;
    const { view } = shown;
    if (this.isDue) this.take();
    // The first new message has reached the top, and the end lies below the view.
    else if (view?.isOnScreen && !view.isMoving && !shown.isNearEnd) this.stand();
  }
}
