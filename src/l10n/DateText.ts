import { twoDigits } from "../base/twoDigits.ts";

interface DateParts {
  time: string;
  date: string;
  isToday: boolean;
}

function parts(seconds: number): DateParts {
  const moment = new Date(seconds * 1000);
  const now = new Date();
  const sameYear = moment.getFullYear() === now.getFullYear();
  const monthAndDay = `${twoDigits(moment.getMonth() + 1)}/${twoDigits(moment.getDate())}`;
  return {
    time: `${twoDigits(moment.getHours())}:${twoDigits(moment.getMinutes())}`,
    date: sameYear ? monthAndDay : `${moment.getFullYear()}/${monthAndDay}`,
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
