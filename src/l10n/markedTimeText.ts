import type { dateTimeFormattingTypeAbsolute, textEntityTypeDateTime } from "../../protocol/generated/td.ts";
import { presentTime } from "../base/presentTime.ts";
import { AppStrings } from "./AppStrings.ts";
import { formatDate, formatDistance } from "./formats.ts";

const units = [
  ["year", 365 * 86_400],
  ["month", 30 * 86_400],
  ["day", 86_400],
  ["hour", 3600],
  ["minute", 60],
  ["second", 1],
] as const;

const dateStyles = {
  dateTimePartPrecisionNone: undefined,
  dateTimePartPrecisionShort: "short",
  dateTimePartPrecisionLong: "long",
} as const;

const timeStyles = { ...dateStyles, dateTimePartPrecisionLong: "medium" } as const;

/** How a relative time is told where the words stay as they are. */
const lasting: dateTimeFormattingTypeAbsolute = {
  "@type": "dateTimeFormattingTypeAbsolute",
  date_precision: { "@type": "dateTimePartPrecisionShort" },
  time_precision: { "@type": "dateTimePartPrecisionShort" },
  show_day_of_week: false,
};

/** A time that somebody marked in their words, as the reader's own clock and calendar have it. */
export function markedTimeText(time: textEntityTypeDateTime, words: string): string {
  const { unix_time, formatting_type } = time;
  if (formatting_type?.["@type"] !== "dateTimeFormattingTypeRelative") return lastingTimeText(time, words);
  const seconds = unix_time - Math.floor(presentTime() / 1000);
  const [unit, length] = units.find((one) => Math.abs(seconds) >= one[1]) ?? units.at(-1)!;
  return formatDistance(Math.trunc(seconds / length), unit);
}

/** The same for previews and copies: "in five minutes" would soon be wrong there. */
export function lastingTimeText(
  { unix_time, formatting_type: format }: textEntityTypeDateTime,
  words: string,
): string {
  if (!format) return words;
  const isRelative = format["@type"] === "dateTimeFormattingTypeRelative";
  const { date_precision, time_precision, show_day_of_week } = isRelative ? lasting : format;
  const dateStyle = dateStyles[date_precision["@type"]];
  const timeStyle = timeStyles[time_precision["@type"]];
  const date = unix_time * 1000;
  const parts = [
    show_day_of_week && formatDate(date, { weekday: "long" }),
    (dateStyle || timeStyle) && formatDate(date, { dateStyle, timeStyle, hourCycle: "h23" }),
  ];
  return parts.filter(Boolean).join(AppStrings.t("listSeparator")) || words;
}
