/** One snapshot of a download; sizes in bytes. */
export class TdFileProgress {
  static readonly inactive = new TdFileProgress(0, 0, 0, false, false);

  constructor(
    readonly downloadedSize: number,
    /** How much can be played from the start. */
    readonly downloadedPrefixSize: number,
    readonly totalSize: number,
    readonly isActive: boolean,
    readonly isCompleted: boolean,
  ) {}

  /** From 0 to 1; undefined while nothing can be said. */
  get fraction(): number | undefined {
    return this.fractionOf(this.downloadedSize);
  }

  get prefixFraction(): number | undefined {
    return this.fractionOf(this.downloadedPrefixSize);
  }

  private fractionOf(size: number): number | undefined {
    if (this.isCompleted) return 1;
    return this.totalSize <= 0 || size <= 0 ? undefined : Math.min(1, size / this.totalSize);
  }
}
