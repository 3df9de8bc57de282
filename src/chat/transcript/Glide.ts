import { prefersStillness } from "../../base/prefersStillness.ts";

/** A movement that begins quickly and ends softly, as a share of the way that is still left. */
export class Glide {
  private readonly start = performance.now();

  constructor(private readonly duration: number) {}

  static get isWanted(): boolean {
    return !prefersStillness().matches;
  }

  /** From 1 to 0. */
  get remaining(): number {
    const done = Math.min(1, (performance.now() - this.start) / this.duration);
    return (1 - done) ** 3;
  }
}
