import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { refusalText } from "../l10n/refusalText.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";

/** Says that something didn't work, with the reason in its place in the text. */
export function showFailure(key: TextKey, error: unknown): void {
  showToast(AppStrings.t(key, { value1: refusalText(error) }));
}
