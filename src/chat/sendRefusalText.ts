import { refusalText, waitText } from "../l10n/refusalText.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/** Why a message of that date didn't go out; empty once only a wait stood in its way that is over. */
export function sendRefusalText(
  vm: Pick<ChatViewModel, "account" | "isSlow" | "slowModeEnd">,
  error: unknown,
  date = vm.account.td.clock.now,
): string {
  const { retryAfter } = error instanceof TdError ? error : new TdError(0, String(error));
  if (retryAfter === 0) return refusalText(error);
  const end = vm.slowModeEnd || date + retryAfter;
  return waitText(end - vm.account.td.clock.now, vm.isSlow ? "chatSlowModeWait" : undefined);
}
