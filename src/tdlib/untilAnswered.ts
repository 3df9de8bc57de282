import { waitOut } from "../base/passedTime.ts";
import { retryPause } from "../base/timing.ts";
import { TdError } from "./TdError.ts";

/**
 * The answer to something that a view is incomplete without. While Telegram can't give one, it is asked again, ever more
 * rarely, for as long as the answer is wanted. Fails with what TDLib said last.
 */
export async function untilAnswered<T>(ask: () => Promise<T>, isWanted: () => boolean): Promise<T> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await ask();
    } catch (error) {
      const pause = retryPause(attempt);
      if (!(error instanceof TdError && error.isPassing) || pause === undefined) throw error;
      await waitOut(Math.max(pause, error.retryAfter * 1000));
      if (!isWanted()) throw error;
    }
  }
}
