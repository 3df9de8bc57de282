import { useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import type { AppLocalizations, FindText } from "./AppLocalizations.ts";
import { currentLocalization } from "./currentLocalization.ts";

export interface L10n {
  /** The text of a key. */
  readonly l10n: FindText;
  /** The text of a key with its placeholders filled in. */
  readonly t: FindText;
  readonly localizations: AppLocalizations;
}

/** The program's texts for a view, which draws itself again when the language changes or another day begins. */
export function useL10n(): L10n {
  const localizations = useSelector(currentLocalization, (current) => current.value);
  return useMemo(
    () => ({
      l10n: localizations.t,
      t: localizations.t,
      localizations,
    }),
    [localizations],
  );
}
