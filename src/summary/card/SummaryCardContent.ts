import { wholeCharacters } from "../../base/wholeCharacters.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { labelled } from "../../l10n/labelled.ts";
import type { SummaryResult } from "../SummaryResult.ts";

const mostPoints = 5;
const longestPoint = 400;

/** What a summary's card says, in the program and as a picture. */
export interface SummaryCardContent {
  readonly chatTitle: string;
  readonly rangeLabel: string;
  readonly headline: string;
  readonly points: readonly string[];
  /** Empty when there is nothing to do. */
  readonly todo: string;
  readonly footer: string;
}

export function summaryCardContent(
  result: SummaryResult,
  chatTitle: string,
  rangeLabel: string,
): SummaryCardContent {
  const lines = result.bullets.length > 0 ? result.bullets : result.raw.split("\n");
  const points = lines.map((line) => shortened(line.trim())).filter((line) => line !== "");
  return {
    chatTitle: shortened(chatTitle.trim()),
    rangeLabel,
    headline: shortened(result.title.trim()) || AppStrings.t("summarySheetTitle"),
    points: points.slice(0, mostPoints),
    todo: result.hasTodo ? labelled(AppStrings.t("summaryTodoLabel"), shortened(result.todo)) : "",
    footer: summaryFooter(),
  };
}

/** The text ends with room for the product's channel, which this build doesn't have. */
export function summaryFooter(): string {
  return AppStrings.t("summaryShareFooter").replace(/[\s·]+$/, "");
}

function shortened(text: string): string {
  return text.length <= longestPoint ? text : `${wholeCharacters(text.slice(0, longestPoint)).trimEnd()}…`;
}
