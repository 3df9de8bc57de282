import type { TextKey } from "./texts/defineTexts.ts";

const reasons: readonly (readonly [RegExp, TextKey])[] = [
  [/^NotAllowedError: .* 'Clipboard'/, "failedClipboard"],
  [/\b(ENOSPC|EDQUOT|QuotaExceededError)\b|no space left/i, "failedDiskFull"],
  [/\b(EACCES|EPERM|EROFS)\b|permission denied|read-only file system/i, "failedNoAccess"],
  // In the place of a folder there may be a file by now.
  [/\b(ENOENT|ENOTDIR)\b|^Error: EEXIST: .* mkdir |no such file/i, "failedNotThere"],
];

/** What the user's own machine had against it, whether the host, the browser or TDLib tells. */
export function machineReason(words: string): TextKey | undefined {
  return reasons.find(([pattern]) => pattern.test(words))?.[1];
}
