import type { CheckedKey } from "./AppLocalizations.ts";
import { currentLocalization } from "./currentLocalization.ts";
import type { StringParams } from "./fillIn.ts";

export type { StringParams } from "./fillIn.ts";

/** Texts of the program's own views, looked up by key in the current language. */
export const AppStrings = {
  t<K extends string>(key: CheckedKey<K>, params?: StringParams): string {
    return currentLocalization.value.t(key, params);
  },
};
