import type { Disposable } from "../../../base/Disposable.ts";
import type { RowAnchor } from "../../transcript/ScrollAnchor.ts";

/** What stood before the reader for so long, in milliseconds, was seen … */
const glance = 100;
/** … and so long where more and more comes in. */
const calm = 400;
/** By less than this, in layout pixels, a row hasn't moved. */
const still = 2;

interface Glimpse {
  /** When the row came into view, or to rest there. */
  readonly since: number;
  readonly top: number;
  readonly isSeen: boolean;
}

/** Knows which rows the reader has seen: they stood in view for a moment, or were moved by nothing but the reader's hand. */
export class Sight implements Disposable {
  private glimpses: ReadonlyMap<string, Glimpse> = new Map();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private frame = 0;
  private isInFrame = false;

  constructor(
    /** It is worth another look. */
    private readonly onGlance: () => void,
  ) {}

  dispose(): void {
    clearTimeout(this.timer);
    cancelAnimationFrame(this.frame);
    // Whoever opens what they read once more sees it, too.
    this.frame = 0;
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
      const since = hasStood ? last.since : now;
      const isSeen = last?.isSeen || (this.isInFrame && since + needed <= now);
      glimpses.set(row, { since, top, isSeen });
    }
    this.glimpses = glimpses;
    const awaited = [...glimpses.values()].filter(({ isSeen }) => !isSeen);
    this.wait(Math.min(...awaited.map(({ since }) => since + needed - now)));
    return inView.filter(({ row }) => glimpses.get(row)!.isSeen);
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
