import { AppStrings } from "../../l10n/AppStrings.ts";
import type { Owned } from "./Audience.ts";
import { appOverlay, type Overlay } from "./Overlay.ts";

/**
 * Tells something briefly, above the lower edge of the window. A key, or a text that is shown as it is. What names
 * somebody has an owner, the account that knows them: another one, or none, may be shown by now.
 */
export function showToast(keyOrText: string, owner?: Owned): void {
  showToastOverlay(appOverlay, AppStrings.t(keyOrText), owner);
}

export function showToastOverlay(overlay: Overlay, text: string, owner?: Owned): void {
  overlay.audience.tell(() => overlay.addToast(text), owner);
}
