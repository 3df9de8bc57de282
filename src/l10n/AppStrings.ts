import type { FindText } from "./AppLocalizations.ts";
import { currentLocalization } from "./currentLocalization.ts";
import type { StringParams } from "./fillIn.ts";

export type { StringParams } from "./fillIn.ts";

/** Texts of the program's own views, looked up by key in the current language. */
export const AppStrings: { readonly t: FindText } = {
  t: (key: string, params?: StringParams) => currentLocalization.value.t(key, params),
};
