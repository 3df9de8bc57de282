import { reportError } from "../../base/reportError.ts";
import { failureText } from "../../l10n/failureText.ts";
import { isUnexpected } from "../../l10n/technicalReason.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { showToast } from "./showToast.ts";

/**
 * Says that what the user wanted wasn't done, and why: for `catch` and `onRefused`. `what` is a text of its own for it,
 * in which "{value1}" stands for the reason.
 */
export function showFailure(error: unknown, what?: TextKey): void {
  // An account that closes takes along whatever showed its requests.
  if (error instanceof TdError && error.isOfClosing) return;
  if (isUnexpected(error)) reportError(error);
  showToast(failureText(error, what), error instanceof TdError ? error : undefined);
}
