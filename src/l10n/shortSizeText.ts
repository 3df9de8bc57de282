import { sizeIn } from "./sizeIn.ts";

/** A number of bytes for lists, where kilobytes are told in whole numbers: "2 KB", "1.0 MB". */
export function shortSizeText(bytes: number): string {
  if (bytes >= 2 ** 20) return sizeIn(2, bytes, 1);
  return sizeIn(bytes < 1024 ? 0 : 1, bytes, 0);
}
