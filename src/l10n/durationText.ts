import { twoDigits } from "../base/twoDigits.ts";

/** Whole seconds as minutes and seconds; there are no hours. */
export function durationText(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}
