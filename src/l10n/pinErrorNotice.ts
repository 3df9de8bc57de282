import { AppStrings } from "./AppStrings.ts";
import { refusalText } from "./refusalText.ts";

/** What the user is told when a chat couldn't be pinned: a key, or a text. */
export function pinErrorNotice(error: unknown): string {
  const words = String(error).toLowerCase().replaceAll("_", " ");
  const names = (...marks: string[]) => marks.some((mark) => words.includes(mark.toLowerCase()));
  const isOfPins = names("pin", AppStrings.t("chatInfoPin"));
  if (isOfPins && names("limit", "many", "much", "maximum", AppStrings.t("chatInfoPinLimit"))) {
    return "chatInfoPinLimitReachedError";
  }
  const reason = refusalText(error);
  return reason ? AppStrings.t("chatInfoPinFailedWithReason", { value1: reason }) : "chatInfoPinFailed";
}
