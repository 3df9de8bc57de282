import type { TextKey } from "./texts/defineTexts.ts";

const reasons: readonly (readonly [RegExp, TextKey])[] = [
  [/clipboard/i, "failedClipboard"],
  [/ENOSPC|EDQUOT|QuotaExceeded|no space left/i, "failedDiskFull"],
  [/EACCES|EPERM|EROFS|permission denied|read-only file system/i, "failedNoAccess"],
  [/ENOENT|ENOTDIR|no such file/i, "failedNotThere"],
];

/** What the user's own machine had against it, whether the host, the browser or TDLib tells. */
export function machineReason(words: string): TextKey | undefined {
  return reasons.find(([pattern]) => pattern.test(words))?.[1];
}
