import { formatNumber } from "../../l10n/formats.ts";

const monthDays = 365 / 12;

/** Days as people say them. Telegram counts half a year as 180 days or as 183. */
export function inactivityText(days: number): string {
  const months = Math.round(days / monthDays);
  if (months > 0 && Math.abs(days - months * monthDays) <= 3)
    return months % 12 === 0 ? inUnits(months / 12, "year") : inUnits(months, "month");
  return days % 7 === 0 ? inUnits(days / 7, "week") : inUnits(days, "day");
}

const inUnits = (value: number, unit: string) =>
  formatNumber(value, { style: "unit", unit, unitDisplay: "long" });
