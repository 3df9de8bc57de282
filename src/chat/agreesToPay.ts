import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/** Asks before messages that cost Stars; others need no question. */
export async function agreesToPay(
  vm: ChatViewModel,
  confirmText: TextKey = "composerSend",
  messageCount = 1,
): Promise<boolean> {
  const { paidMessageStarCount } = vm;
  if (paidMessageStarCount <= 0) return true;
  const message = AppStrings.t("composerPaidMessageCost", { value1: paidMessageStarCount * messageCount });
  const agrees = await confirmDialog({ title: "composerSendPaidMessageQuestion", message, confirmText });
  return agrees && !vm.isDisposed;
}
