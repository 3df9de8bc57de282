import { AppStrings } from "../l10n/AppStrings.ts";

/** Telegram's reason for a refusal, in words where it is one that everybody can run into. */
export function refusalText(reason: string): string {
  return reason === "MESSAGE_TOO_LONG" ? AppStrings.t("chatMessageTooLong") : reason;
}
