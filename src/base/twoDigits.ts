/** As clocks and dates show numbers. */
export function twoDigits(value: number): string {
  return String(value).padStart(2, "0");
}
