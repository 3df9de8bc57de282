import { TimeoutError } from "../base/timing.ts";
import { ServiceFailure } from "../platform/WebServices.ts";
import { TdError } from "../tdlib/TdError.ts";
import { TdLostError } from "../tdlib/TdLostError.ts";
import { AppStrings } from "./AppStrings.ts";
import { ExplainedError } from "./ExplainedError.ts";
import { machineReason } from "./machineReason.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/**
 * What the user reads in place of an error that was written for developers; undefined for Telegram's own words. Those
 * are for `refusalText`.
 */
export function technicalReason(error: unknown): string | undefined {
  if (!(error instanceof Error) || error instanceof TdError) return undefined;
  return error instanceof ExplainedError ? error.message : AppStrings.t(keyOf(error));
}

/** Nobody foresaw it: a fault of the program. */
export function isUnexpected(error: unknown): boolean {
  const isExplained = error instanceof TdError || error instanceof ExplainedError;
  return error instanceof Error && !isExplained && keyOf(error) === "failedUnexpectedly";
}

function keyOf(error: Error): TextKey {
  if (error instanceof TdLostError || /connection to the program's host/.test(error.message))
    return "failedLibraryLost";
  if (error instanceof ServiceFailure && ["refused", "unreadable"].includes(error.kind))
    return "failedAnswerUnusable";
  if (error instanceof TimeoutError || error instanceof ServiceFailure) return "authNetworkHint";
  if (/session string/i.test(error.message)) return "failedSessionString";
  // A browser's error has its kind as its name.
  return machineReason(String(error)) ?? "failedUnexpectedly";
}
