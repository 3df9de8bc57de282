import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";

/** Asks before so many Stars are spent; nothing to pay needs no question. */
export async function agreesToStars(stars: number): Promise<boolean> {
  if (stars <= 0) return true;
  const message = AppStrings.t("composerPaidMessageCost", { value1: stars });
  return confirmDialog({
    title: "composerSendPaidMessageQuestion",
    message,
    confirmText: "composerSend",
    isAboutMoney: true,
  });
}
