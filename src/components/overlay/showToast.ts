import { AppStrings } from "../../l10n/AppStrings.ts";
import { appOverlay, type Overlay } from "./Overlay.ts";

/** Tells something briefly, above the lower edge of the window. A key, or a text that is shown as it is. */
export function showToast(keyOrText: string): void {
  showToastOverlay(appOverlay, AppStrings.t(keyOrText));
}

export function showToastOverlay(overlay: Overlay, text: string): void {
  overlay.addToast(text);
}
