import { waitOut } from "../../../../base/passedTime.ts";
import { retryPause } from "../../../../base/timing.ts";
import { TdError } from "../../../../tdlib/TdError.ts";

const longestPauseMs = 60_000;

/** Goes on until there is an answer: whoever guesses sends something twice. Gives the reason why there never will be. */
export async function insist(read: () => Promise<void>): Promise<TdError | undefined> {
  for (let attempt = 0; ; attempt++) {
    try {
      await read();
      return undefined;
    } catch (error) {
      if (!(error instanceof TdError)) throw error;
      if (!error.isPassing) return error;
      await waitOut(error.retryAfter * 1000 || (retryPause(attempt) ?? longestPauseMs));
    }
  }
}
