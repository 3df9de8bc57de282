import { AppStrings } from "./AppStrings.ts";
import { refusalText } from "./refusalText.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/** Says that something didn't work, and why if that is known. */
export function actionErrorNotice(error: unknown, key: TextKey = "topicPostContentActionFailed"): string {
  const reason = refusalText(error);
  const failed = AppStrings.t(key);
  return reason ? `${failed}: ${reason}` : failed;
}
