import type { Disposable } from "../../../base/Disposable.ts";
import type { RowAnchor } from "../../transcript/ScrollAnchor.ts";

/** What stood before the reader for so long, in milliseconds, was seen … */
const glance = 100;
/** … and so long where more and more comes in. */
const calm = 400;
/** By less than this, in layout pixels, a row hasn't moved. */
const still = 2;

/** When a row came into view, or to rest there. */
interface Glimpse {
  readonly since: number;
  readonly top: number;
}

/** Knows which rows the reader has seen: they stood in view for a moment, or were moved by nothing but the reader's hand. */
export class Sight implements Disposable {
  private glimpses: ReadonlyMap<string, Glimpse> = new Map();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    /** It is worth another look. */
    private readonly onGlance: () => void,
  ) {}

  dispose(): void {
    clearTimeout(this.timer);
  }

  /** Takes what is before the reader now, and gives what of it they have seen. */
  look(
    inView: readonly RowAnchor[],
    { isMovedByHand, isComing }: { isMovedByHand: boolean; isComing: boolean },
  ): readonly RowAnchor[] {
    clearTimeout(this.timer);
    const needed = isComing ? calm : glance;
    const now = performance.now();
    const before = this.glimpses;
    const glimpses = new Map<string, Glimpse>();
    for (const { row, top } of inView) {
      const last = before.get(row);
      const hasStood = last && (isMovedByHand || Math.abs(top - last.top) < still);
      glimpses.set(row, { since: hasStood ? last.since : now, top });
    }
    this.glimpses = glimpses;
    const due = [...glimpses.values()].map(({ since }) => since + needed).filter((time) => time > now);
    if (due.length > 0) this.timer = setTimeout(this.onGlance, Math.min(...due) - now + 1);
    return inView.filter(({ row }) => glimpses.get(row)!.since + needed <= now);
  }
}
