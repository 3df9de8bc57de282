/**
 * When the clock shows this time on the day of `date`, in milliseconds. Where clocks are put back it does so twice: the first
 * one counts unless it has passed by `earliest`.
 */
export function timeOnDay(date: Date, hours: number, minutes: number, earliest: number): number {
  const first = new Date(date);
  first.setHours(hours, minutes, 0, 0);
  if (first.getTime() >= earliest) return first.getTime();
  const later = new Date(first.getTime() + 2 * 3_600_000);
  const putBack = later.getTimezoneOffset() - first.getTimezoneOffset();
  const second = new Date(first.getTime() + putBack * 60_000);
  const isSame = second.getHours() === hours && second.getMinutes() === minutes;
  return isSame ? second.getTime() : first.getTime();
}
