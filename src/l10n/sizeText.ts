const units = ["B", "KB", "MB", "GB"];

/** A number of bytes with one decimal below ten: "1.5 KB", "10 MB"; an exact one always has it. */
export function sizeText(bytes: number, isExact = false): string {
  let value = Math.max(0, Math.round(bytes));
  let unit = 0;
  for (; value >= 1024 && unit < units.length - 1; unit++) value /= 1024;
  return `${value.toFixed(unit > 0 && (isExact || value < 10) ? 1 : 0)} ${units[unit]}`;
}
