import { AppStrings } from "../../l10n/AppStrings.ts";
import { errorText } from "../../tdlib/errorText.ts";

/** What the user is told when a chat couldn't be pinned: a key, or a text. */
export function pinErrorNotice(error: unknown): string {
  const reason = errorText(error);
  const words = reason.toLowerCase().replaceAll("_", " ");
  const names = (...marks: string[]) => marks.some((mark) => words.includes(mark.toLowerCase()));
  const isOfPins = names("pin", AppStrings.t("chatInfoPin"));
  if (isOfPins && names("limit", "many", "much", "maximum", AppStrings.t("chatInfoPinLimit"))) {
    return "chatInfoPinLimitReachedError";
  }
  return reason ? AppStrings.t("chatInfoPinFailedWithReason", { value1: reason }) : "chatInfoPinFailed";
}
