import { AppStrings } from "../l10n/AppStrings.ts";
import { refusalText } from "../l10n/refusalText.ts";
import { technicalReason } from "../l10n/technicalReason.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { TdError } from "../tdlib/TdError.ts";

const networkWords = ["NETWORK", "CONNECTION", "PROXY", "TIMEOUT", "TIMED OUT"];

/** Whether a proxy might help. */
export function isNetworkError(error: unknown): boolean {
  // A proxy leads to Telegram, and not to the library or the disk.
  if (!(error instanceof TdError)) return technicalReason(error) === AppStrings.t("authNetworkHint");
  const text = error.message.toUpperCase();
  if (text.startsWith("PHONE_") || text.startsWith("PASSWORD_")) return false;
  return networkWords.some((word) => text.includes(word));
}

export function isCredentialsError(error: unknown): boolean {
  return error instanceof TdError && /^API_ID_(INVALID|PUBLISHED_FLOOD)$/.test(error.message);
}

const textKeyByMessage: Readonly<Record<string, TextKey>> = {
  PHONE_NUMBER_INVALID: "authInvalidPhoneNumber",
  PHONE_CODE_INVALID: "authInvalidVerificationCode",
  EMAIL_CODE_INVALID: "authInvalidVerificationCode",
  CODE_INVALID: "authInvalidVerificationCode",
  PHONE_CODE_EXPIRED: "authCodeExpiredRetry",
  EMAIL_VERIFY_EXPIRED: "authCodeExpiredRetry",
  EMAIL_INVALID: "authInvalidEmail",
  EMAIL_NOT_ALLOWED: "authInvalidEmail",
  SEND_CODE_UNAVAILABLE: "authNoOtherCode",
  "Authentication code can't be resend": "authNoOtherCode",
  PASSWORD_HASH_INVALID: "authInvalidPassword",
  PHONE_NUMBER_BANNED: "authPhoneNumberBanned",
  PHONE_NUMBER_APP_SIGNUP_FORBIDDEN: "authSignUpElsewhere",
  UPDATE_APP_TO_LOGIN: "authUpdateNeeded",
};

/** The sentence that the user reads when signing in fails. */
export function authErrorText(error: unknown): string {
  return isNetworkError(error) ? AppStrings.t("authNetworkHint") : signInRefusalText(error);
}

export function signInRefusalText(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  if (message.toUpperCase().includes("AUTH_KEY_DUPLICATED")) return AppStrings.t("authSessionDuplicated");
  const key = error instanceof TdError ? textKeyByMessage[message] : undefined;
  return key ? AppStrings.t(key) : refusalText(error);
}
