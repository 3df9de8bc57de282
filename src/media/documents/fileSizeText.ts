import { sizeIn } from "../../l10n/sizeIn.ts";

/** A number of bytes as a document's row shows it: "1.5 KB". */
export function fileSizeText(bytes: number): string {
  if (bytes >= 2 ** 30) return sizeIn(3, bytes, 2);
  if (bytes >= 2 ** 20) return sizeIn(2, bytes, 1);
  return bytes >= 1024 ? sizeIn(1, bytes, 1) : sizeIn(0, Math.max(0, bytes), 0);
}
