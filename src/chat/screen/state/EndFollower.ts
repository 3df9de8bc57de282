import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { unreadShare } from "./openingAnchor.ts";
import type { ShownMessages } from "./ShownMessages.ts";

const glideMs = 160;

/**
 * Whoever has the end of a conversation before them follows it: new messages come in until the first that came since
 * reaches the top. Everybody else stands where they read, whatever comes.
 */
export class EndFollower {
  /** The newest message when the reader last saw the end; undefined while they stand. */
  private sawTo: number | undefined;
  /** Messages came while the reader's hand was on the view: they follow once it rests. */
  private isDue = false;

  constructor(
    private readonly model: Pick<ChatViewModel, "window">,
    private readonly shown: ShownMessages,
  ) {}

  get isFollowing(): boolean {
    return this.sawTo !== undefined;
  }

  /** The reader sees the end, or went there. */
  follow(): void {
    const { view } = this.shown;
    this.sawTo = this.model.window.newestVisible?.id ?? 0;
    // In a lower view, too, they stay at the end, and not at what led them there.
    if (view && view.anchor !== "end" && view.distanceToEnd < 1) view.show("end");
  }

  stand(): void {
    this.sawTo = undefined;
    this.isDue = false;
  }

  /** The first message that came since the reader saw the end: it stays in view. */
  get firstNew(): number | undefined {
    const { window } = this.model;
    if (this.sawTo === undefined) return undefined;
    for (const { id } of window.after(this.sawTo)) if (window.isVisible(id)) return id;
    return undefined;
  }

  /** Messages came: leads the reader to them. */
  take(): void {
    const { shown, firstNew } = this;
    const { view, entries } = shown;
    if (!view || firstNew === undefined) return;
    this.isDue = view.isUserScrolling;
    if (this.isDue) return;
    const row = entries.keyOf(firstNew)!;
    const top = unreadShare * view.height + entries.headingHeight(firstNew);
    // The list brings the row there as more comes below it.
    const led = view.anchor !== "end" && view.anchor.row === row ? view.anchor : undefined;
    const isThere = led && (shown.boxOf(firstNew)?.top ?? Number.POSITIVE_INFINITY) < led.top + 1;
    if (isThere) this.stand();
    else view.show(led ?? { row, top }, { duration: glideMs });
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
