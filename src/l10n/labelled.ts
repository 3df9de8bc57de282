import { AppStrings } from "./AppStrings.ts";

/** What something is, or is about, and the thing itself: "Todo: buy plates". */
export const labelled = (label: string, words: string): string =>
  AppStrings.t("labelledText", { value1: label, value2: words });
