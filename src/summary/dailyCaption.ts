import { AppStrings } from "../l10n/AppStrings.ts";

const separator = " · ";

/** The words below a daily summary: of the past day, or of a longer span when the program wasn't open on time. */
export function dailyCaption(span?: string): string {
  const usual = AppStrings.t("dailySummaryPhotoCaption");
  return span ? usual.split(separator)[0] + separator + span : usual;
}

export function isDailyCaption(text: string): boolean {
  return text.startsWith(dailyCaption().split(separator)[0] + separator);
}
