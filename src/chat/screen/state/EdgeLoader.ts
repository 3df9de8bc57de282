import type { Disposable } from "../../../base/Disposable.ts";
import { passedTime, startWait } from "../../../base/passedTime.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** So near to an end of what is loaded, the reader will soon want more: a flick goes this far while it comes. */
const near = 1500;
/** A transcript that can be scrolled by less doesn't fill its view. */
const shortest = 24;
const mostFills = 8;

type End = "older" | "newer";

/** Loads the next messages at the end that the reader comes near to, and fills a view that isn't full. */
export class EdgeLoader implements Disposable {
  private isRunning = false;
  private isDisposed = false;
  private retry: Disposable | undefined;

  constructor(
    private readonly model: ChatViewModel,
    private readonly view: () => TranscriptView | null,
  ) {}

  dispose(): void {
    this.isDisposed = true;
    this.retry?.dispose();
  }

  /** The reader moved the view. */
  follow(): void {
    void this.load((view) => {
      // What came may all be hidden, and at an end there is no way to scroll on.
      if (view.isMovingUp) return view.offset < near && this.model.canLoadOlder ? "older" : undefined;
      return view.distanceToEnd < near && this.model.canLoadNewer ? "newer" : undefined;
    });
  }

  /** The transcript is shorter than its view, begins after the first unread message, or begins or ends where a jump led. */
  fill(isBoundaryMissing: boolean): void {
    let fills = 0;
    void this.load((view) => {
      const isShort = view.height > 0 && view.offset + view.distanceToEnd <= shortest;
      if (++fills > mostFills) return undefined;
      const wantsOlder = isShort || isBoundaryMissing || view.offset <= shortest;
      if (wantsOlder && this.model.canLoadOlder) return "older";
      return view.distanceToEnd <= shortest && this.model.canLoadNewer ? "newer" : undefined;
    });
  }

  private async load(next: (view: TranscriptView) => End | undefined): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    try {
      for (let hasCome = true; hasCome && !this.isDisposed; ) {
        const view = this.view();
        const end = view && next(view);
        if (!end) break;
        hasCome = await (end === "older" ? this.model.loadOlder() : this.model.loadNewer());
        // Only what is laid out tells whether that was enough.
        await new Promise(requestAnimationFrame);
      }
    } finally {
      this.isRunning = false;
      this.awaitRetry();
    }
  }

  /** What was refused is asked for again, if the reader is still there. */
  private awaitRetry(): void {
    this.retry?.dispose();
    if (this.isDisposed) return;
    const { olderEnd, newerEnd } = this.model;
    const waits = [olderEnd, newerEnd].flatMap((end) =>
      end.state === "failed" && end.retryAt > passedTime() ? end.retryAt - passedTime() : [],
    );
    if (waits.length === 0) return;
    const isRefused = (end: typeof olderEnd) => end.state === "failed" && end.retryAt <= passedTime();
    this.retry = startWait(Math.min(...waits) + 1, () =>
      this.load((view) => {
        if (isRefused(olderEnd) && olderEnd === this.model.olderEnd && view.offset < near) return "older";
        if (isRefused(newerEnd) && newerEnd === this.model.newerEnd && view.distanceToEnd < near)
          return "newer";
        return undefined;
      }),
    );
  }
}
