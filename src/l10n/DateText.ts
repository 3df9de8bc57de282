import { presentTime } from "../base/presentTime.ts";
import { twoDigits } from "../base/twoDigits.ts";
import { formatDate } from "./formats.ts";

interface DateParts {
  time: string;
  date: string;
  isToday: boolean;
}

function parts(seconds: number): DateParts {
  const moment = new Date(seconds * 1000);
  const now = new Date(presentTime());
  const sameYear = moment.getFullYear() === now.getFullYear();
  return {
    time: `${twoDigits(moment.getHours())}:${twoDigits(moment.getMinutes())}`,
    // A year first says by itself what follows; without one, the language's own order is expected.
    date: sameYear
      ? formatDate(moment, { month: "2-digit", day: "2-digit" })
      : [moment.getFullYear(), twoDigits(moment.getMonth() + 1), twoDigits(moment.getDate())].join("/"),
    isToday: sameYear && moment.getMonth() === now.getMonth() && moment.getDate() === now.getDate(),
  };
}

/** Short labels of a Unix time in seconds, in local time; a time below 1 has none. */
export const DateText = {
  /** For chat rows: the time today, else the date. */
  listLabel(seconds: number): string {
    if (seconds < 1) return "";
    const { time, date, isToday } = parts(seconds);
    return isToday ? time : date;
  },

  /** For the dividers between messages: the time, with its date when that isn't today. */
  separatorLabel(seconds: number): string {
    if (seconds < 1) return "";
    const { time, date, isToday } = parts(seconds);
    return isToday ? time : `${date} ${time}`;
  },

  /** For message bubbles: always the time. */
  bubbleLabel(seconds: number): string {
    return seconds < 1 ? "" : parts(seconds).time;
  },
};
