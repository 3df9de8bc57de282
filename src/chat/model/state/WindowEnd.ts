import { passedTime } from "../../../base/passedTime.ts";
import { TdError } from "../../../tdlib/TdError.ts";

/** What lies beyond one end of the loaded messages. */
export type WindowEnd =
  | { readonly state: "more" | "complete" }
  /** `after` is the failure that this attempt follows. */
  | { readonly state: "loading"; readonly after?: FailedEnd }
  | FailedEnd;

/** The next messages were refused. */
interface FailedEnd {
  readonly state: "failed";
  readonly error: unknown;
  /** Not before, as `passedTime` counts. */
  readonly retryAt: number;
  /** Telegram itself wants that wait: nobody may skip it. */
  readonly mustWait: boolean;
  /** How often in a row. */
  readonly times: number;
}

const longestWait = 30;

export function failedEnd(error: unknown, before: WindowEnd): FailedEnd {
  const times = before.state === "failed" ? before.times + 1 : 1;
  const asked = error instanceof TdError ? error.retryAfter : 0;
  const seconds = asked || Math.min(longestWait, 2 ** (times - 1));
  return { state: "failed", error, retryAt: passedTime() + seconds * 1000, mustWait: asked > 0, times };
}

/** Whether it makes sense to ask for the next messages now. */
export function isOpenEnd(end: WindowEnd): boolean {
  return end.state === "more" || (end.state === "failed" && passedTime() >= end.retryAt);
}

/** The failure that is to be told, also while the next attempt is under way. */
export function failureOf(end: WindowEnd): FailedEnd | undefined {
  return end.state === "failed" ? end : end.state === "loading" ? end.after : undefined;
}
