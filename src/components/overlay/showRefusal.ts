import { AppStrings } from "../../l10n/AppStrings.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { showToast } from "./showToast.ts";

/** Says what wasn't done, and below it why. */
export function showRefusal(key: TextKey, error: unknown): void {
  showToast(`${AppStrings.t(key)}\n${refusalText(error)}`.trim());
}
