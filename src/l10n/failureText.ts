import { changedElsewhere } from "../tdlib/choices/changedElsewhere.ts";
import { TdError } from "../tdlib/TdError.ts";
import { AppStrings } from "./AppStrings.ts";
import { ExplainedError } from "./ExplainedError.ts";
import { labelled } from "./labelled.ts";
import { refusalText } from "./refusalText.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/** What wasn't done, and why if that is known: where the text has room for it, else behind it. */
export function failureText(error: unknown, what?: TextKey): string {
  if (what === undefined && error instanceof ExplainedError) return error.message;
  if (error instanceof TdError && error.message === changedElsewhere)
    return AppStrings.t("failedAfterOthers");
  const key = what ?? "topicPostContentActionFailed";
  const reason = refusalText(error);
  const text = AppStrings.t(key);
  if (text.includes("{value1}")) return AppStrings.t(key, { value1: reason }).replace(/\s*[:：]\s*$/, "");
  if (!reason) return text;
  return /[.。]$/.test(text) ? `${text} ${reason}` : labelled(text, reason);
}
