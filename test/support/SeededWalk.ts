import { chance } from "../../simulator/core/random.ts";

/** Somebody who does what comes to their mind, which is the same for the same seed. */
export abstract class SeededWalk {
  readonly faults: string[] = [];
  protected draws = 0;

  constructor(
    protected readonly seed: number,
    /** What was done, for whoever has to find out why it went wrong. */
    readonly log: string[] = [],
  ) {}

  /** From 0 up to 1. */
  random(): number {
    this.draws += 1;
    return chance(this.seed, this.draws);
  }

  readonly pick = <T>(from: readonly T[]): T => from[Math.floor(this.random() * from.length)]!;

  note(what: string): void {
    this.log.push(`${this.clock()} ${what}`);
  }

  fault(what: string): void {
    this.note(`  FAULT: ${what}`);
    this.faults.push(what);
  }

  protected clock(): string {
    return new Date().toISOString().slice(11, 23);
  }
}
