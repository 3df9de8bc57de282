/** Noon of the day before, or near it. Its number isn't always one less: where the date line was moved, a day was left out. */
export function dayBefore(date: Date): Date {
  const midnight = new Date(date.getFullYear(), date.getMonth(), date.getDate());
  return new Date(midnight.getTime() - 12 * 3_600_000);
}
