import type { Disposable } from "../../../base/Disposable.ts";
import type { RowInView } from "../../transcript/ScrollAnchor.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** What stood before the reader for so long, in milliseconds, was seen … */
const glance = 100;
/** … and so long where more and more comes in. */
const calm = 400;
/** By less than this, in layout pixels, a row hasn't moved. */
const still = 2;

interface Glimpse extends Omit<RowInView, "row"> {
  /** Since when the row has been drawn where it is: a busy page takes its time for that. */
  drawnAt: number;
  readonly isSeen: boolean;
}

interface Surroundings {
  /** All rows, also those that aren't drawn. */
  readonly rows: readonly { readonly id: string }[];
  readonly view: Pick<TranscriptView, "isMovedByHand">;
  readonly isComing?: boolean;
}

/** Knows which rows the reader has done with: their own hand moved past them, or they stood in view for a moment. */
export class Sight implements Disposable {
  private glimpses: ReadonlyMap<string, Glimpse> = new Map();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private drawing = 0;
  private drawn: ReturnType<typeof setTimeout> | undefined;

  constructor(
    /** It is worth another look. */
    private readonly onGlance: () => void,
  ) {}

  dispose(): void {
    clearTimeout(this.timer);
    clearTimeout(this.drawn);
    cancelAnimationFrame(this.drawing);
    // Whoever opens what they read once more sees it, too.
    this.drawing = 0;
  }

  /** Takes what is before the reader now, and gives what they have done with: of that, and on their way there. */
  look(inView: readonly RowInView[], { rows, view, isComing = false }: Surroundings): readonly string[] {
    const { isMovedByHand } = view;
    // A quick hand is ahead of what is drawn.
    if (isMovedByHand && inView.length === 0) return [];
    const now = performance.now();
    const needed = isComing ? calm : glance;
    const before = this.glimpses;
    this.glimpses = new Map(
      inView.map(({ row, top, isEndInView }) => {
        const last = before.get(row);
        const hasStood = last?.isEndInView && Math.abs(top - last.top) < still;
        const drawnAt = hasStood ? last.drawnAt : Infinity;
        const isSeen = last?.isSeen || (isEndInView && (isMovedByHand || drawnAt + needed <= now));
        return [row, { top, isEndInView, drawnAt, isSeen }];
      }),
    );
    this.wait(needed - now);
    if (isMovedByHand) return passed(rows, before, this.glimpses);
    return inView.flatMap(({ row }) => (this.glimpses.get(row)!.isSeen ? row : []));
  }

  private wait(needed: number): void {
    const awaited = [...this.glimpses.values()].filter(({ isSeen, isEndInView }) => isEndInView && !isSeen);
    if (awaited.some(({ drawnAt }) => drawnAt === Infinity)) this.awaitDrawing();
    clearTimeout(this.timer);
    const time = Math.min(...awaited.map(({ drawnAt }) => drawnAt + needed));
    if (time < Infinity) this.timer = setTimeout(this.onGlance, time);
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
}

/** From the first to the last of what a hand moved past: a quick one leaves out rows that were never drawn. */
function passed(
  rows: Surroundings["rows"],
  before: ReadonlyMap<string, Glimpse>,
  now: ReadonlyMap<string, Glimpse>,
): readonly string[] {
  const wasThere = (glimpse?: Glimpse) =>
    glimpse?.isEndInView && (glimpse.isSeen || glimpse.drawnAt < Infinity);
  const first = rows.findIndex(({ id }) => before.has(id) || now.has(id));
  const last = rows.findLastIndex(({ id }) => now.get(id)?.isEndInView || wasThere(before.get(id)));
  return rows.slice(first, last + 1).map(({ id }) => id);
}
