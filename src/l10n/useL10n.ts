import { useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import type { AppLocalizations, CheckedKey } from "./AppLocalizations.ts";
import { currentLocalization } from "./currentLocalization.ts";
import type { StringParams } from "./fillIn.ts";

export interface L10n {
  /** The text of a key. */
  l10n<K extends string>(key: CheckedKey<K>): string;
  /** The text of a key with its placeholders filled in. */
  t<K extends string>(key: CheckedKey<K>, params?: StringParams): string;
  readonly localizations: AppLocalizations;
}

/** The program's texts for a view, which draws itself again when the language changes or another day begins. */
export function useL10n(): L10n {
  const localizations = useSelector(currentLocalization, (current) => current.value);
  return useMemo(
    () => ({
      l10n: (key) => localizations.t(key),
      t: (key, params) => localizations.t(key, params),
      localizations,
    }),
    [localizations],
  );
}
