import { reportError } from "../base/reportError.ts";
import type { Preferences, PreferenceValue } from "./Preferences.ts";

/** Stores a value, or forgets the stored one, without waiting: what is shown never depends on the disk. */
export function remember(preferences: Preferences, key: string, value: PreferenceValue | undefined): void {
  const written = value === undefined ? preferences.remove(key) : preferences.set(key, value);
  written.catch(reportError);
}
