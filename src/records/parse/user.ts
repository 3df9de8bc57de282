/*
 * Makes the words that stand for a user: a name, the public username and the line about when they
 * were last online. The name falls back from one source to the next until something is found, and
 * both questions about being online go through one function that leaves bots out.
 */
import type * as td from "../../../protocol/generated/td.ts";
import { dayBefore } from "../../base/dayBefore.ts";
import { twoDigits } from "../../base/twoDigits.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { today } from "../../l10n/calendar.ts";
import { telegramText } from "../../l10n/telegramText.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import { readName } from "./readText.ts";

/** Never empty. */
export function userName(user: td.user): string {
  // Missing or empty parts are filtered out first, so a user with only a last name gets no leading
  // space.
  const name = [readName(user, "first_name"), readName(user, "last_name")].filter(Boolean).join(" ");
  if (name) return name;
  const username = primaryUsername(user);
  if (username) return `@${username}`;
  // With neither name nor username, an account is either deleted or told apart by its id.
  return TdJson.obj(user, "type")?.["@type"] === "userTypeDeleted"
    ? AppStrings.t("deletedAccountName")
    : AppStrings.t("chatUserFallbackName", { value1: TdJson.integer(user, "id") ?? 0 });
}

/**
 * The public name of a user, group or channel, without "@". Some have several, and Telegram wants the first one shown; the
 * one that its owner can change may be switched off.
 */
export function primaryUsername({ usernames }: Pick<td.user, "usernames">): string | undefined {
  // Undefined both without usernames and with an empty list of active ones.
  return usernames?.active_usernames[0];
}

/** The line that says when the user was last online; may be empty. */
export function userStatus(user: td.user): string {
  const status = statusOf(user);
  // Bots, a missing status and kinds not named here all end in the empty line.
  switch (status?.["@type"]) {
    case "userStatusOnline":
      return AppStrings.t("chatOnline");
    case "userStatusRecently":
      return AppStrings.t("chatRecentlyOnline");
    case "userStatusOffline":
      return lastOnlineText(TdJson.integer(status, "was_online") ?? 0);
    case "userStatusLastWeek":
      return AppStrings.t("chatOnlineWithinWeek");
    case "userStatusLastMonth":
      return AppStrings.t("chatOnlineWithinMonth");
    default:
      return "";
  }
}

export function isUserOnline(user: td.user): boolean {
  return statusOf(user)?.["@type"] === "userStatusOnline";
}

/** To TDLib bots are always online, which says nothing. */
function statusOf(user: td.user) {
  const isBot = TdJson.obj(user, "type")?.["@type"] === "userTypeBot";
  return isBot ? undefined : TdJson.obj(user, "status");
}

function lastOnlineText(seconds: number): string {
  // A missing time arrives here as 0 and must not be shown as a day in 1970.
  if (seconds < 1) return telegramText("tdMessageLastSeenUnknown");
  // Date counts in milliseconds, TDLib in seconds.
  const seen = new Date(seconds * 1000);
  const now = today();
  const time = { value1: twoDigits(seen.getHours()), value2: twoDigits(seen.getMinutes()) };
  const month = seen.getMonth() + 1;
  const day = seen.getDate();
  // Calendar days of the local clock are compared, not spans of 24 hours: seen at 23:50, it is
  // "yesterday" at 00:10.
  if (seen.toDateString() === now.toDateString()) return telegramText("tdMessageLastSeenTodayTime", time);
  if (seen.toDateString() === dayBefore(now).toDateString()) {
    return telegramText("tdMessageLastSeenYesterdayTime", time);
  }
  // The year is named only when it differs from the present one.
  return seen.getFullYear() === now.getFullYear()
    ? telegramText("tdMessageLastSeenMonthDay", { value1: month, value2: day })
    : telegramText("tdMessageLastSeenYearMonthDay", {
        value1: seen.getFullYear(),
        value2: month,
        value3: day,
      });
}
