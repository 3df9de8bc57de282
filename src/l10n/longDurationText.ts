import { twoDigits } from "../base/twoDigits.ts";
import { durationText } from "./durationText.ts";

/** Whole seconds as minutes and seconds, with hours where there are any. */
export function longDurationText(seconds: number): string {
  if (seconds < 3600) return durationText(seconds);
  const minutes = Math.floor(seconds / 60);
  return `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${twoDigits(seconds % 60)}`;
}
