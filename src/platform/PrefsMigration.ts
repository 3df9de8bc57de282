import type { Preferences, PreferenceValue } from "./Preferences.ts";
import { remember } from "./remember.ts";

const currentPrefix = "zelk.";
const legacyPrefix = "tovrel.";

/**
 * Reads settings that earlier versions stored under other keys. A value found only under the legacy
 * key is copied to the current one; legacy keys stay, so that an older version still finds them.
 */
export const PrefsMigration = {
  legacyKey(key: string): string {
    if (key.startsWith(legacyPrefix)) return key;
    return legacyPrefix + (key.startsWith(currentPrefix) ? key.slice(currentPrefix.length) : key);
  },

  getBool: (prefs: Preferences, key: string) => read(prefs, key, (from) => prefs.getBool(from)),
  getInt: (prefs: Preferences, key: string) => read(prefs, key, (from) => prefs.getInt(from)),
  getString: (prefs: Preferences, key: string) => read(prefs, key, (from) => prefs.getString(from)),
  getStringList: (prefs: Preferences, key: string) => read(prefs, key, (from) => prefs.getStringList(from)),

  containsKey(prefs: Preferences, key: string): boolean {
    return prefs.containsKey(key) || prefs.containsKey(PrefsMigration.legacyKey(key));
  },
};

function read<T extends PreferenceValue>(
  prefs: Preferences,
  key: string,
  readAs: (key: string) => T | undefined,
): T | undefined {
  if (prefs.containsKey(key)) return readAs(key);
  const value = readAs(PrefsMigration.legacyKey(key));
  if (value !== undefined) remember(prefs, key, value);
  return value;
}
