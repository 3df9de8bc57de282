import { oneLine } from "../base/oneLine.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { refusalText } from "../l10n/refusalText.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";

type SummaryFailure =
  | "not_configured"
  | "empty"
  | "timeout"
  | "unreachable"
  | "invalid_response"
  /** For now. */
  | "refused"
  /** This question, whenever it comes. */
  | "rejected"
  | "wrong_key"
  | "no_money"
  /** The service said something else. */
  | "no_summary";

const longestQuote = 200;

const reasons: { readonly [code in SummaryFailure]?: TextKey } = {
  unreachable: "summaryUnreachable",
  wrong_key: "summaryWrongKey",
  no_money: "summaryWithoutMoney",
  no_summary: "summaryOtherAnswer",
};

/** Why there is no summary, and the service's own words to it, as far as there are any. */
export class SummaryApiException extends Error {
  override readonly name = "SummaryApiException";

  constructor(
    readonly code: SummaryFailure,
    readonly reason = "",
  ) {
    super(`${code} ${reason}`.trim());
  }

  static ofOtherAnswer(reply: string): SummaryApiException {
    return new SummaryApiException("no_summary", oneLine(reply, longestQuote));
  }

  /** The service won't answer anybody who asks like this. */
  get needsSettings(): boolean {
    return this.code === "not_configured" || this.code === "wrong_key";
  }

  /** Asking again a little later is no use. */
  get isLasting(): boolean {
    return this.needsSettings || this.code === "no_money" || this.code === "rejected";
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
  if (!(error instanceof SummaryApiException))
    return withoutStop(refusalText(error) || AppStrings.t("refusedByTelegram"));
  const { code, reason } = error;
  const words = code === "unreachable" ? "" : withoutStop(reason);
  const known = reasons[code];
  if (known) return words ? `${AppStrings.t(known)} (${words})` : AppStrings.t(known);
  return words || AppStrings.t("summaryUnreadable");
}

const withoutStop = (sentence: string) => sentence.replace(/[.。]$/, "");
