/*
 * Words a count of seconds in localized strings, trying days first and falling through to seconds.
 */
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";

const day = 86_400;

/** The largest unit that gives a whole number: "2 days", "90 minutes". */
export function formatDuration(seconds: number): string {
  // Zero divides evenly by a day, so it has to be caught before the divisions.
  if (seconds < 1) return AppStrings.t("chatInfoAutoDeleteOff");
  if (seconds === day) return AppStrings.t("chatInfoAutoDeleteOneDay");
  if (seconds % day === 0) return telegramText("tdMessageDaysDuration", { value1: seconds / day });
  // 7200 gives 2 hours; 5400 isn't a whole number of hours and falls through to 90 minutes.
  if (seconds % 3600 === 0) return telegramText("tdMessageHoursDuration", { value1: seconds / 3600 });
  if (seconds % 60 === 0) return telegramText("tdMessageMinutesDuration", { value1: seconds / 60 });
  return telegramText("tdMessageSecondsDuration", { value1: seconds });
}
