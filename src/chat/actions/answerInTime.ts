import { TimeoutError, withTimeout } from "../../base/timing.ts";
import { pageWork } from "../../platform/pageWork.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdAnswer } from "../../tdlib/TdObject.ts";

export type BotAnswer = TdAnswer<"getCallbackQueryAnswer">;

/** A bot that takes longer has nothing to say. */
const answerMs = 30_000;

/**
 * Fails with a `TimeoutError` when the bot doesn't answer though it can have heard. Without a line TDLib keeps the question,
 * and forgets it with the page.
 */
export async function answerInTime(
  td: Pick<TdAccount, "connectionNews" | "whenUpToDate">,
  answer: Promise<BotAnswer>,
): Promise<BotAnswer> {
  for (;;) {
    const heard = Promise.race([answer, td.whenUpToDate()]);
    pageWork.add(heard);
    await heard;
    const { connectionNews } = td;
    try {
      return await withTimeout(answer, answerMs);
    } catch (error) {
      // What it said in between may not have come through.
      if (!(error instanceof TimeoutError) || connectionNews === td.connectionNews) throw error;
    }
  }
}
