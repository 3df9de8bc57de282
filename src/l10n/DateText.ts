import { twoDigits } from "../base/twoDigits.ts";
import { today } from "./calendar.ts";
import { formatDate } from "./formats.ts";

function timeOf(moment: Date): string {
  return `${twoDigits(moment.getHours())}:${twoDigits(moment.getMinutes())}`;
}

/** Empty for today. */
function dayOf(moment: Date): string {
  const now = today();
  // A year first says by itself what follows; without one, the language's own order is expected.
  if (moment.getFullYear() !== now.getFullYear())
    return [moment.getFullYear(), twoDigits(moment.getMonth() + 1), twoDigits(moment.getDate())].join("/");
  const isToday = moment.getMonth() === now.getMonth() && moment.getDate() === now.getDate();
  return isToday ? "" : formatDate(moment, { month: "2-digit", day: "2-digit" });
}

/** Short labels of a Unix time in seconds, in local time; a time below 1 has none. */
export const DateText = {
  /** For chat rows: the time today, else the date. */
  listLabel(seconds: number): string {
    if (seconds < 1) return "";
    const moment = new Date(seconds * 1000);
    return dayOf(moment) || timeOf(moment);
  },

  /** For the dividers between messages: the time, with its date when that isn't today. */
  separatorLabel(seconds: number): string {
    if (seconds < 1) return "";
    const moment = new Date(seconds * 1000);
    return `${dayOf(moment)} ${timeOf(moment)}`.trim();
  },

  /** For message bubbles: always the time. */
  bubbleLabel(seconds: number): string {
    return seconds < 1 ? "" : timeOf(new Date(seconds * 1000));
  },
};
