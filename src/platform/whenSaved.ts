import { withTimeout } from "../base/timing.ts";
import type { Preferences } from "./Preferences.ts";

/** Longer than a slow disk needs. */
const longestMs = 2000;

/**
 * Resolves when the disk has all that changed so far. What Telegram hears before that may be lost or done twice, should
 * the machine stop in between. A disk that is full or hangs keeps nobody waiting for long.
 */
export function whenSaved({ saved }: Pick<Preferences, "saved">): Promise<void> {
  return withTimeout(saved, longestMs).catch(() => {});
}
