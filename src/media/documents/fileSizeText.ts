import { withDecimals } from "../../l10n/formats.ts";

const units: readonly (readonly [size: number, name: string, decimals: number])[] = [
  [2 ** 30, "GB", 2],
  [2 ** 20, "MB", 1],
  [2 ** 10, "KB", 1],
];

/** A number of bytes as a document's row shows it: "1.5 KB". */
export function fileSizeText(bytes: number): string {
  const [size, name, decimals] = units.find(([unit]) => bytes >= unit) ?? [1, "B", 0];
  return `${withDecimals(Math.max(0, bytes) / size, decimals)} ${name}`;
}
