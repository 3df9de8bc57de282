import { AppStrings } from "../l10n/AppStrings.ts";

const ofSpan = (span: string) => `${AppStrings.t("summarySheetTitle")} · ${span}`;

/** The words below a daily summary: of the past day, or of a longer span when the program wasn't open on time. */
export function dailyCaption(span?: string): string {
  return span ? ofSpan(span) : AppStrings.t("dailySummaryPhotoCaption");
}

export function isDailyCaption(text: string): boolean {
  return text === dailyCaption() || text.startsWith(ofSpan(""));
}
