import { TimeoutError } from "../base/timing.ts";
import { TdError } from "../tdlib/TdError.ts";
import { TdLostError } from "../tdlib/TdLostError.ts";
import { AppStrings } from "./AppStrings.ts";
import { ExplainedError } from "./ExplainedError.ts";

/**
 * What the user reads in place of an error that was written for developers; undefined for Telegram's own words. Those
 * are for `refusalText`.
 */
export function technicalReason(error: unknown): string | undefined {
  if (!(error instanceof Error) || error instanceof TdError) return undefined;
  if (error instanceof ExplainedError) return error.message;
  if (error instanceof TdLostError || /connection to the program's host/.test(error.message))
    return AppStrings.t("failedLibraryLost");
  if (error instanceof TimeoutError) return AppStrings.t("authNetworkHint");
  if (/ENOSPC|no space left/i.test(error.message)) return AppStrings.t("failedDiskFull");
  if (/session string/i.test(error.message)) return AppStrings.t("failedSessionString");
  return AppStrings.t("failedUnexpectedly");
}
