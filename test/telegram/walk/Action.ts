import type { ReadingWalk } from "./ReadingWalk.ts";

/** One step of a walk. */
export interface Action {
  readonly name: string;
  /** How many times as likely it is as the others. */
  readonly often?: number;
  readonly when?: (walk: ReadingWalk) => boolean;
  /** Gives more about it. */
  readonly act: (walk: ReadingWalk) => string | undefined | Promise<string | undefined>;
}
