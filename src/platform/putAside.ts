import type { Preferences } from "./Preferences.ts";
import { remember } from "./remember.ts";

/** Keeps a preference that nobody here can read where nothing is written over it: it may be rescued. */
export function putAside(preferences: Preferences, key: string): void {
  remember(preferences, `unreadable.${key}`, preferences.get(key));
}
