import type { ReadingWalk } from "./ReadingWalk.ts";

/** One step of a walk. */
export interface Action<Walk = ReadingWalk> {
  readonly name: string;
  /** How many times as likely it is as the others. */
  readonly often?: number;
  readonly when?: (walk: Walk) => boolean;
  /** Gives more about it. */
  readonly act: (walk: Walk) => string | undefined | Promise<string | undefined>;
}
