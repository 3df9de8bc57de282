import { sizeIn } from "./sizeIn.ts";

/** A number of bytes, with so many decimals below ten and from ten on: "1.5 KB", "10 MB". */
export function sizeText(bytes: number, decimals = 1, decimalsFromTen = 0): string {
  const whole = Math.max(0, Math.round(bytes));
  let power = 0;
  while (power < 3 && whole >= 1024 ** (power + 1)) power++;
  const shown = whole < 10 * 1024 ** power ? decimals : decimalsFromTen;
  return sizeIn(power, whole, power === 0 ? 0 : shown);
}
