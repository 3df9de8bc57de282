import type { Disposable } from "../../../base/Disposable.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** So near to an end of what is loaded, the reader will soon want more: a flick goes this far while it comes. */
const near = 1500;
/** A transcript that can be scrolled by less doesn't fill its view. */
const shortest = 24;
const mostFills = 8;

/** Loads the next messages at the end that the reader comes near to, and fills a view that isn't full. */
export class EdgeLoader implements Disposable {
  private isRunning = false;
  private fills = 0;
  private isDisposed = false;

  constructor(
    private readonly model: ChatViewModel,
    private readonly view: () => TranscriptView | null,
  ) {}

  dispose(): void {
    this.isDisposed = true;
  }

  /** The reader moved the view. */
  follow(): void {
    void this.load(() => {
      const view = this.view()!;
      // What came may all be hidden, and at an end there is no way to scroll on.
      if (view.isMovingUp) return view.offset < near && this.model.canLoadOlder ? "older" : undefined;
      return view.distanceToEnd < near && this.model.canLoadNewer ? "newer" : undefined;
    });
  }

  /** The transcript is shorter than its view, or begins after the first unread message. */
  fill(isBoundaryMissing: boolean): void {
    void this.load(() => {
      const view = this.view()!;
      const isShort = view.height > 0 && view.offset + view.distanceToEnd <= shortest;
      if ((!isShort && !isBoundaryMissing) || this.fills >= mostFills) return undefined;
      const end = this.model.canLoadOlder
        ? "older"
        : isShort && this.model.canLoadNewer
          ? "newer"
          : undefined;
      if (end) this.fills += 1;
      return end;
    });
  }

  private async load(next: () => "older" | "newer" | undefined): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    try {
      for (let hasCome = true; hasCome && !this.isDisposed && this.view(); ) {
        const end = next();
        if (!end) return;
        hasCome = await (end === "older" ? this.model.loadOlder() : this.model.loadNewer());
        // Only what is laid out tells whether that was enough.
        await new Promise(requestAnimationFrame);
      }
    } finally {
      this.isRunning = false;
    }
  }
}
