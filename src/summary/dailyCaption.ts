import { AppStrings } from "../l10n/AppStrings.ts";

/** The words below a daily summary: of the past day, or of a longer span when the program wasn't open on time. */
export function dailyCaption(span?: string): string {
  return span ? `${AppStrings.t("summarySheetTitle")} · ${span}` : AppStrings.t("dailySummaryPhotoCaption");
}
