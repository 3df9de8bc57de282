import { refusalText } from "../l10n/refusalText.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/** Why a message didn't go out. */
export function sendRefusalText(vm: ChatViewModel, error: unknown): string {
  return refusalText(error, vm.isSlow ? "chatSlowModeWait" : undefined);
}
