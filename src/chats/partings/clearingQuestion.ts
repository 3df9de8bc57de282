import type { ChatSummary } from "../../records/ChatSummary.ts";
import { clearingText } from "./clearingText.ts";
import type { Question } from "./Question.ts";

/** Asked before all messages of a chat are deleted; the chat stays. */
export function clearingQuestion(chat: ChatSummary): Question {
  return {
    title: "chatInfoClearHistoryQuestion",
    message: clearingText(chat),
    confirmText: "chatInfoClear",
  };
}
