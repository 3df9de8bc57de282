import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { PageContent } from "./NavigatorView.tsx";
import type { PageRef } from "./Pages.ts";

/** Shows a page as a sheet; resolves when it is closed. */
export function showPageSheet(page: PageRef, label: AnyKey): Promise<void> {
  return showAdaptiveSheet(() => <PageContent page={page} />, { isTall: true, label: AppStrings.t(label) });
}
