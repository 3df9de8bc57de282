import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { showFailure } from "./overlay/showFailure.ts";
import { showToast } from "./overlay/showToast.ts";

/** Puts a text on the clipboard. `told` is what the user reads then, where nothing else shows it. */
export async function copyText(text: string, told?: TextKey): Promise<void> {
  if (text === "") return;
  try {
    await navigator.clipboard.writeText(text);
    if (told) showToast(told);
  } catch (error) {
    showFailure(error);
  }
}
