/** What a view would like to show for as long as it is there. */
export interface PictureWish {
  /** The view is gone, or shows something else. */
  readonly left: AbortSignal;
  /** Previews and faces: some kilobytes. */
  readonly isSmall?: boolean;
  /** Asked when its turn may have come: what can be seen comes first. */
  readonly isInSight?: () => boolean;
}

interface Loading {
  readonly since: number;
  readonly weight: number;
}

/** What takes longer is in the way of whatever comes into sight next. */
const quickMs = 4_000;
/** After so long one that doesn't come holds up nobody any more. */
const stuckMs = 30_000;
/** What is loaded at once, in small pictures: on a slow line, at the beginning, and on the quickest. */
const weights = { least: 2, first: 4, most: 64 };
/** Of a picture that isn't small. */
const usualWeight = 4;

/**
 * Which pictures are loaded next, and how many at once. TDLib asks for all that it is told right away, and nothing takes that
 * back: so a slow line would first bring what was scrolled past.
 */
export class PictureQueue {
  private readonly waiting = new Map<number, PictureWish[]>();
  private readonly loading = new Map<number, Loading>();
  private limit = weights.first;

  constructor(private readonly load: (fileId: number) => void) {}

  add(fileId: number, wish: PictureWish): void {
    this.waiting.set(fileId, [...(this.waiting.get(fileId) ?? []), wish]);
    // Views that are drawn together ask together.
    queueMicrotask(() => this.loadNext());
  }

  /** The file is here, whether or not it came over the line, or isn't waited for any more. */
  end(fileId: number, hasCome: boolean): void {
    this.waiting.delete(fileId);
    const ended = this.loading.get(fileId);
    if (!ended) return;
    this.loading.delete(fileId);
    if (hasCome && !isSlow(ended)) this.limit = Math.min(weights.most, this.limit + ended.weight);
    else if (hasCome) this.limit = weights.least;
    this.loadNext();
  }

  private loadNext(): void {
    if ([...this.loading.values()].some(isSlow)) this.limit = weights.least;
    if (this.weigh(1) >= this.limit) return;
    for (const { fileId, weight, isInSight } of this.wanted()) {
      // Small ones that can be seen pass larger ones. One always may begin.
      const before = this.weigh(isInSight ? weight : usualWeight);
      if (before > 0 && before + weight > this.limit) return;
      this.begin(fileId, weight);
    }
  }

  private begin(fileId: number, weight: number): void {
    const loading = { since: performance.now(), weight };
    this.waiting.delete(fileId);
    this.loading.set(fileId, loading);
    setTimeout(() => this.loading.get(fileId) === loading && this.end(fileId, false), stuckMs);
    this.load(fileId);
  }

  /** Of what is under way and weighs no more than this. */
  private weigh(heaviest: number): number {
    return [...this.loading.values()].reduce(
      (sum, { weight }) => (weight > heaviest ? sum : sum + weight),
      0,
    );
  }

  /** What is still waited for, the next one first. */
  private wanted() {
    const wanted: { fileId: number; weight: number; isInSight: boolean }[] = [];
    const mustChoose = this.weigh(usualWeight) + this.waiting.size * usualWeight > this.limit;
    for (const [fileId, all] of this.waiting) {
      const wishes = all.filter(({ left }) => !left.aborted);
      if (wishes.length === 0) this.waiting.delete(fileId);
      else {
        const weight = wishes.some(({ isSmall }) => isSmall) ? 1 : usualWeight;
        const isInSight = !mustChoose || wishes.some((wish) => wish.isInSight?.() ?? true);
        wanted.push({ fileId, weight, isInSight });
      }
    }
    return wanted.sort((a, b) => Number(b.isInSight) - Number(a.isInSight) || a.weight - b.weight);
  }
}

const isSlow = ({ since }: Loading): boolean => performance.now() - since > quickMs;
