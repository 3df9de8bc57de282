/*
 * Words the question asked before a chat is deleted: an ordinary chat shares its message with
 * clearingText, while a secret one has texts of its own.
 */
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { clearingText } from "./clearingText.ts";
import type { Question } from "./Question.ts";

/** Asked before a chat with somebody goes with all its messages. */
export function deletionQuestion(chat: ChatSummary): Question {
  if (chat.kind !== "secret") {
    // Title and button are keys here, but the message is translated already.
    return { title: "chatListDeleteChatQuestion", message: clearingText(chat), confirmText: "chatDelete" };
  }
  return {
    title: "secretChatDelete",
    message: AppStrings.t("chatDeleteSecretText", { value1: chat.title }),
    confirmText: "secretChatDelete",
  };
}
