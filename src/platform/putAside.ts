import type { Preferences } from "./Preferences.ts";
import { remember } from "./remember.ts";

/** Keeps a preference that nobody here can read where nothing is written over it: it may be rescued. */
export function putAside(preferences: Preferences, key: string): void {
  const value = preferences.get(key);
  if (value !== undefined) remember(preferences, `unreadable.${key}`, value);
}
