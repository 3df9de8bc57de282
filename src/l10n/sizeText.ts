import { withDecimals } from "./formats.ts";

const units = ["B", "KB", "MB", "GB"];

/** A number of bytes, with so many decimals below ten and from ten on: "1.5 KB", "10 MB". */
export function sizeText(bytes: number, decimals = 1, decimalsFromTen = 0): string {
  let value = Math.max(0, Math.round(bytes));
  let unit = 0;
  for (; value >= 1024 && unit < units.length - 1; unit++) value /= 1024;
  const shown = unit === 0 ? 0 : value < 10 ? decimals : decimalsFromTen;
  return `${withDecimals(value, shown)} ${units[unit]}`;
}
