import { debugLog } from "../base/debugLog.ts";
import type { Reader } from "../base/Reader.ts";
import type { Preferences } from "./Preferences.ts";
import { putAside } from "./putAside.ts";
import { remember } from "./remember.ts";

/** Said once: some are read again and again. */
const told = new Set<string>();

/**
 * What a preference with JSON holds; undefined for none, and for what `read` doesn't know. That stays as it is, since a
 * newer version may have stored it, to which the user returns. Half a text is put aside.
 */
export function readStored<T>(preferences: Preferences, key: string, read: Reader<T>): T | undefined {
  const text = preferences.getString(key);
  if (text === undefined) return undefined;
  let json: unknown;
  try {
    json = JSON.parse(text);
  } catch (error) {
    debugLog(`The preference ${key} can't be read: ${error}`);
    putAside(preferences, key);
    remember(preferences, key, undefined);
    return undefined;
  }
  try {
    return read(json);
  } catch (error) {
    if (!told.has(key)) debugLog(`The preference ${key} is of another version: ${error}`);
    told.add(key);
    return undefined;
  }
}
