import type { Disposable } from "../../../base/Disposable.ts";
import type { RowAnchor } from "../../transcript/ScrollAnchor.ts";

/** What stood before the reader for so long, in milliseconds, was seen … */
const glance = 100;
/** … and so long where more and more comes in. */
const calm = 400;
/** By less than this, in layout pixels, a row hasn't moved. */
const still = 2;

interface Glimpse {
  /** Since when the row has been drawn where it is: a busy page takes its time for that. */
  drawnAt: number;
  top: number;
  isSeen: boolean;
}

/** Knows which rows the reader has seen: they stood in view for a moment, or were moved by nothing but the reader's hand. */
export class Sight implements Disposable {
  private glimpses: ReadonlyMap<string, Glimpse> = new Map();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private frame = 0;
  private drawing = 0;
  private drawn: ReturnType<typeof setTimeout> | undefined;
  private isInFrame = false;

  constructor(
    /** It is worth another look. */
    private readonly onGlance: () => void,
  ) {}

  dispose(): void {
    clearTimeout(this.timer);
    clearTimeout(this.drawn);
    cancelAnimationFrame(this.frame);
    cancelAnimationFrame(this.drawing);
    // Whoever opens what they read once more sees it, too.
    this.frame = 0;
    this.drawing = 0;
  }

  /** Takes what is before the reader now, and gives what of it they have seen. */
  look(
    inView: readonly RowAnchor[],
    { isMovedByHand, isComing }: { isMovedByHand: boolean; isComing: boolean },
  ): readonly RowAnchor[] {
    const now = performance.now();
    const needed = isComing ? calm : glance;
    const before = this.glimpses;
    const glimpses = new Map<string, Glimpse>();
    for (const { row, top } of inView) {
      const last = before.get(row);
      const hasStood = last && (isMovedByHand || Math.abs(top - last.top) < still);
      const glimpse = hasStood ? last : { drawnAt: Infinity, top, isSeen: last?.isSeen ?? false };
      glimpse.top = top;
      glimpse.isSeen ||= this.isInFrame && glimpse.drawnAt + needed <= now;
      glimpses.set(row, glimpse);
    }
    this.glimpses = glimpses;
    const awaited = [...glimpses.values()].filter(({ isSeen }) => !isSeen);
    if (awaited.some(({ drawnAt }) => drawnAt === Infinity)) this.awaitDrawing();
    this.wait(Math.min(...awaited.map(({ drawnAt }) => drawnAt + needed - now)));
    return inView.filter(({ row }) => glimpses.get(row)!.isSeen);
  }

  private awaitDrawing(): void {
    if (this.drawing !== 0) return;
    this.drawing = requestAnimationFrame(() => {
      const inFrame = [...this.glimpses.values()];
      // Once the frame is there.
      this.drawn = setTimeout(() => {
        this.drawing = 0;
        const now = performance.now();
        for (const glimpse of inFrame) glimpse.drawnAt = Math.min(glimpse.drawnAt, now);
        this.onGlance();
      });
    });
  }

  /** Looks again, but in a frame: between two of them the browser may have scrolled on, and the page doesn't know yet. */
  private wait(milliseconds: number): void {
    clearTimeout(this.timer);
    // Whoever scrolls looks in each frame: a look that is due must not be put off by that.
    if (milliseconds === Number.POSITIVE_INFINITY || this.frame !== 0) return;
    if (milliseconds > 0) this.timer = setTimeout(this.lookInFrame, milliseconds);
    else this.lookInFrame();
  }

  private readonly lookInFrame = (): void => {
    this.frame = requestAnimationFrame(() => {
      this.frame = 0;
      this.isInFrame = true;
      this.onGlance();
      this.isInFrame = false;
    });
  };
}
