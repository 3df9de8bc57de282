/** For work that is begun anew while somebody types or moves something: only what was begun last counts. */
export class LatestRun {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private count = 0;

  /** Begins after a pause, unless something else is asked for until then. */
  after(pauseMs: number, work: (isLatest: () => boolean) => unknown): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.begin(work), pauseMs);
  }

  begin<T>(work: (isLatest: () => boolean) => T): T {
    return work(this.next());
  }

  /** For work that begins here and now: tells whether it still counts. */
  next(): () => boolean {
    this.cancel();
    return this.watch();
  }

  /** For what belongs to the work that was begun last. */
  watch(): () => boolean {
    const { count } = this;
    return () => count === this.count;
  }

  /** Nothing that was asked for counts any more. */
  cancel(): void {
    clearTimeout(this.timer);
    this.count += 1;
  }
}
