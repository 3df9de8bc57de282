import { twoDigits } from "../base/twoDigits.ts";

/** Whole seconds as "03:07", with hours before them only where there are any. */
export function paddedDurationText(seconds: number): string {
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60];
  const hours = Math.floor(seconds / 3600);
  return (hours > 0 ? [hours, ...parts] : parts).map(twoDigits).join(":");
}
