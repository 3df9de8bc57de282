import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";

/** The chat's name as the user knows it. */
export function chatDisplayTitle(chat: Pick<ChatSummary, "title" | "isSavedMessages">): string {
  return chat.isSavedMessages ? AppStrings.t("savedMessagesTitle") : chat.title;
}
