import { twoDigits } from "../base/twoDigits.ts";

/** Whole seconds as minutes and seconds, with hours where there are any. */
export function durationText(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  const rest = twoDigits(seconds % 60);
  return minutes < 60
    ? `${minutes}:${rest}`
    : `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${rest}`;
}
