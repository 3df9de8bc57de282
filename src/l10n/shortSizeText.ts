import { withDecimals } from "./formats.ts";

/** A number of bytes for lists, where kilobytes are told in whole numbers: "2 KB", "1.0 MB". */
export function shortSizeText(bytes: number): string {
  if (bytes >= 2 ** 20) return `${withDecimals(bytes / 2 ** 20, 1)} MB`;
  return bytes < 1024 ? `${bytes} B` : `${(bytes / 1024).toFixed(0)} KB`;
}
