/*
 * Puts the archive row into words: its name, the unread total, the beginning of the first chat's
 * last message, the time and a failed sending. Parts that don't apply are handed to `listed` as
 * false or undefined.
 */
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { DateText } from "../../../l10n/DateText.ts";
import { listed } from "../../../l10n/listed.ts";
import { nameWithMark } from "../../../people/nameWithMark.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import { chatDisplayTitle } from "../../model/chatDisplayTitle.ts";
import { heardBeginning } from "./heardBeginning.ts";

/** The archive's row in words, as `chatRowLabel` gives those of a chat. */
export function archiveRowLabel(chats: readonly ChatSummary[]): string {
  const latest = chats[0];
  // The same sum as on the drawn badge, so that what is heard and what is seen agree; change both
  // together.
  const unread = chats.reduce((total, chat) => total + chat.unreadCount, 0);
  return listed(
    AppStrings.t("archivedChatsGroupAssistant"),
    unread > 0 && AppStrings.t("chatListStateUnread", { value1: unread }),
    latest &&
      heardBeginning(`${nameWithMark(latest.chatId, chatDisplayTitle(latest))}: ${latest.lastMessageText}`),
    latest && DateText.listLabel(latest.lastMessageDate),
    latest?.lastMessage?.isFailed && AppStrings.t("chatListStateNotSent"),
  );
}
