/**
 * The stretches of a chat's history that are in the local database. Within one nothing is missing;
 * between two nothing is known.
 */
export class KnownRanges {
  private ranges: { from: number; to: number }[] = [];

  /** `to` may be Infinity for the stretch that new messages continue. */
  add(from: number, to: number): void {
    const apart = this.ranges.filter((range) => range.to < from || range.from > to);
    const touching = this.ranges.filter((range) => !apart.includes(range));
    const joined = {
      from: Math.min(from, ...touching.map((range) => range.from)),
      to: Math.max(to, ...touching.map((range) => range.to)),
    };
    this.ranges = [...apart, joined].sort((a, b) => a.from - b.from);
  }

  /** New messages go on from `last`; what came from `first` on until then isn't here. */
  skip(first: number, last: number): void {
    this.ranges = this.ranges.map(({ from, to }) => ({ from, to: Math.min(to, first - 1) }));
    this.add(last, Number.POSITIVE_INFINITY);
  }

  clear(): void {
    this.ranges = [];
  }

  around(id: number): { from: number; to: number } | undefined {
    return this.ranges.find((range) => range.from <= id && id <= range.to);
  }
}
