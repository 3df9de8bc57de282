import { afterEach, expect, it, vi } from "vitest";
import { currentLocalization } from "./currentLocalization.ts";
import { lastingTimeText, markedTimeText } from "./markedTimeText.ts";

const now = Date.parse("2026-12-31T23:59:30Z");

afterEach(async () => {
  vi.useRealTimers();
  await currentLocalization.load({ language: "en" });
});

type Precision = "None" | "Short" | "Long";
const precision = (name: Precision) => ({ "@type": `dateTimePartPrecision${name}` }) as const;

const absolute = (date: Precision, time: Precision, show_day_of_week = false) =>
  ({
    "@type": "dateTimeFormattingTypeAbsolute",
    date_precision: precision(date),
    time_precision: precision(time),
    show_day_of_week,
  }) as const;

it.each([
  ["en", "Short", "Short", false, "1/1/27, 08:05"],
  ["en", "Long", "Long", true, "Friday, January 1, 2027 at 08:05:09"],
  ["en", "None", "None", true, "Friday"],
  ["en", "None", "None", false, "eight"],
  ["de", "Short", "None", false, "01.01.27"],
  ["es", "None", "Short", true, "viernes, 8:05"],
  ["fr", "Long", "None", false, "1 janvier 2027"],
  ["ja", "Long", "Short", true, "金曜日、2027年1月1日 8:05"],
  ["ko", "Short", "Long", false, "27. 1. 1. 8:05:09"],
  ["zh", "Short", "Short", false, "2027/1/1 08:05"],
] as const)(
  "%s: a marked time with its date %s, time %s, weekday %s",
  async (language, date, time, weekday, text) => {
    await currentLocalization.load({ language });
    const unix_time = Date.parse("2027-01-01T08:05:09Z") / 1000;
    const formatting_type = absolute(date, time, weekday);
    expect(markedTimeText({ "@type": "textEntityTypeDateTime", unix_time, formatting_type }, "eight")).toBe(
      text,
    );
  },
);

it.each([
  [0, "now", "12/31/26, 23:59"],
  [1, "in 1 second", "12/31/26, 23:59"],
  [-59, "59 seconds ago", "12/31/26, 23:58"],
  [119, "in 1 minute", "1/1/27, 00:01"],
  [-7200, "2 hours ago", "12/31/26, 21:59"],
  [47 * 3600, "in 1 day", "1/2/27, 22:59"],
  [-364 * 86_400, "12 months ago", "1/1/26, 23:59"],
  [800 * 86_400, "in 2 years", "3/10/29, 23:59"],
])("tells a time that is %d seconds away from here, and where it stays as a date", (distance, text, kept) => {
  vi.useFakeTimers({ now });
  const formatting_type = { "@type": "dateTimeFormattingTypeRelative" } as const;
  const time = {
    "@type": "textEntityTypeDateTime",
    unix_time: now / 1000 + distance,
    formatting_type,
  } as const;
  expect(markedTimeText(time, "then")).toBe(text);
  expect(lastingTimeText(time, "then")).toBe(kept);
});
