import { AppStrings } from "../l10n/AppStrings.ts";
import { refusalText } from "../l10n/refusalText.ts";

type SummaryFailure = "not_configured" | "empty" | "timeout" | "unreachable" | "invalid_response" | "refused";

/** Why there is no summary. A refusal has the service's own words, too. */
export class SummaryApiException extends Error {
  override readonly name = "SummaryApiException";

  constructor(
    readonly code: SummaryFailure,
    readonly reason = "",
  ) {
    super(`${code} ${reason}`.trim());
  }
}

/** What the user reads when a summary failed. */
export function summaryFailureText(error: unknown): string {
  const code = error instanceof SummaryApiException ? error.code : undefined;
  switch (code) {
    case "not_configured":
      return AppStrings.t("summaryNeedSetup");
    case "empty":
      return AppStrings.t("summaryEmpty");
    case "timeout":
      return AppStrings.t("summaryTimeout");
    default:
      return AppStrings.t("summaryFailed", { value1: reasonOf(error) });
  }
}

function reasonOf(error: unknown): string {
  if (!(error instanceof SummaryApiException)) {
    const reason = refusalText(error) || AppStrings.t("refusedByTelegram");
    return reason.replace(/[.。]$/, "");
  }
  if (error.code === "refused") return error.reason;
  return AppStrings.t(error.code === "unreachable" ? "summaryUnreachable" : "summaryUnreadable");
}
