import { TdError } from "../TdError.ts";

/**
 * Telegram was told all that the user chose. One thing that is refused holds up none of the others, and what is so
 * already is no refusal.
 */
export async function allTold(telling: readonly Promise<unknown>[]): Promise<void> {
  for (const outcome of await Promise.allSettled(telling))
    if (outcome.status === "rejected" && !TdError.saysDone(outcome.reason)) throw outcome.reason;
}
