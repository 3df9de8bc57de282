import { debugLog } from "../base/debugLog.ts";
import type { Preferences } from "./Preferences.ts";
import { remember } from "./remember.ts";

/** What a preference with JSON holds; undefined for none. What can't be read is put aside: it may be rescued. */
export function readStored(preferences: Preferences, key: string): unknown {
  const text = preferences.getString(key);
  if (text === undefined) return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    debugLog(`The preference ${key} can't be read: ${error}`);
    remember(preferences, `unreadable.${key}`, text);
    remember(preferences, key, undefined);
    return undefined;
  }
}
