import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";

/** What goes when a chat's messages are deleted for the user alone, and who keeps them. */
export function clearingText({ title, kind, isSavedMessages }: ChatSummary): string {
  if (isSavedMessages) return AppStrings.t("chatClearSavedText");
  return kind === "group"
    ? AppStrings.t("chatClearGroupText")
    : AppStrings.t("chatClearPrivateText", { value1: title });
}
