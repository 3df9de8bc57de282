import { currentLocalization } from "./currentLocalization.ts";

/*
 * Dates and numbers as the current language writes them. Making the platform's formatters is
 * slow, so each is made once. They stay in the time zone in which they were made.
 */
const formatters = new Map<string, unknown>();
let madeFor = currentLocalization.value;

function formatter<T>(kind: string, options: object, make: (tag: string) => T): T {
  const localization = currentLocalization.value;
  if (localization !== madeFor) formatters.clear();
  madeFor = localization;
  const { tag } = localization;
  const id = `${kind} ${JSON.stringify(options)}`;
  let found = formatters.get(id) as T | undefined;
  if (found === undefined) {
    found = make(tag);
    formatters.set(id, found);
  }
  return found;
}

export function formatDate(date: Date | number, options: Intl.DateTimeFormatOptions = {}): string {
  return formatter("date", options, (tag) => new Intl.DateTimeFormat(tag, options)).format(date);
}

/** From one date to another, with each part that both share only once. */
export function formatSpan(from: number, to: number, options: Intl.DateTimeFormatOptions): string {
  return formatter("date", options, (tag) => new Intl.DateTimeFormat(tag, options)).formatRange(from, to);
}

/** From now: "in 5 minutes", "2 days ago". */
export function formatDistance(count: number, unit: Intl.RelativeTimeFormatUnit): string {
  // Days are counted, not named: what is 30 hours away may be the day after tomorrow.
  const options: Intl.RelativeTimeFormatOptions = { numeric: count === 0 ? "auto" : "always" };
  return formatter("distance", options, (tag) => new Intl.RelativeTimeFormat(tag, options)).format(
    count,
    unit,
  );
}

/** The parts of a date as the language puts them side by side. */
export function dateOrder(): readonly ("day" | "month" | "year")[] {
  const date = formatter("date", {}, (tag) => new Intl.DateTimeFormat(tag));
  return date
    .formatToParts(0)
    .flatMap(({ type }) => (type === "day" || type === "month" || type === "year" ? type : []));
}

/** What a part of a date is called: "month", for instance. */
export function datePartName(part: Intl.DateTimeFormatPartTypes): string {
  const options: Intl.DisplayNamesOptions = { type: "dateTimeField" };
  return formatter("names", options, (tag) => new Intl.DisplayNames(tag, options)).of(part)!;
}

export function formatNumber(value: number | bigint, options: Intl.NumberFormatOptions = {}): string {
  return formatter("number", options, (tag) => new Intl.NumberFormat(tag, options)).format(value);
}

/** With exactly so many decimals, and without marks between thousands. */
export function withDecimals(value: number, decimals: number): string {
  const options = { minimumFractionDigits: decimals, maximumFractionDigits: decimals, useGrouping: false };
  return formatNumber(value, options);
}
