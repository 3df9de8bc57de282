import { TimeoutError } from "../base/timing.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { formatNumber } from "../l10n/formats.ts";
import { TdError } from "../tdlib/TdError.ts";

const networkWords = ["NETWORK", "CONNECTION", "PROXY", "TIMEOUT", "TIMED OUT"];

/** Whether a proxy might help. */
export function isNetworkError(error: unknown): boolean {
  if (error instanceof TimeoutError) return true;
  const text = (error instanceof TdError ? error.message : String(error)).toUpperCase();
  if (text.startsWith("PHONE_") || text.startsWith("PASSWORD_")) return false;
  return networkWords.some((word) => text.includes(word));
}

export function isCredentialsError(error: unknown): boolean {
  return error instanceof TdError && /^API_ID_(INVALID|PUBLISHED_FLOOD)$/.test(error.message);
}

const textKeyByMessage: Readonly<Record<string, string>> = {
  PHONE_NUMBER_INVALID: "authInvalidPhoneNumber",
  PHONE_CODE_INVALID: "authInvalidVerificationCode",
  EMAIL_CODE_INVALID: "authInvalidVerificationCode",
  PHONE_CODE_EXPIRED: "authCodeExpiredRetry",
  PASSWORD_HASH_INVALID: "authInvalidPassword",
  PHONE_NUMBER_BANNED: "authPhoneNumberBanned",
  PHONE_NUMBER_FLOOD: "authTooManyAttemptsLater",
  PHONE_PASSWORD_FLOOD: "authTooManyAttemptsLater",
};

/** The sentence that the user reads; an unknown refusal is shown as Telegram worded it. */
export function authErrorText(error: unknown): string {
  if (isNetworkError(error)) return AppStrings.t("authNetworkHint");
  return refusalText(error);
}

export function refusalText(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  if (message.toUpperCase().includes("AUTH_KEY_DUPLICATED")) return AppStrings.t("authSessionDuplicated");
  const seconds = Number(/retry after (\d+)/i.exec(message)?.[1]);
  if (seconds > 0) return AppStrings.t("authTooManyAttempts", { value1: waitingTime(seconds) });
  const key = error instanceof TdError ? textKeyByMessage[message] : undefined;
  return key ? AppStrings.t(key) : message;
}

function waitingTime(seconds: number): string {
  const [unit, length] =
    seconds < 60
      ? (["second", 1] as const)
      : seconds < 3600
        ? (["minute", 60] as const)
        : (["hour", 3600] as const);
  return formatNumber(Math.ceil(seconds / length), { style: "unit", unit, unitDisplay: "long" });
}
