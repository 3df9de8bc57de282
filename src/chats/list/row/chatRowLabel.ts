/*
 * Puts into words what a chat's row shows, in a fixed order from title to failed sending.
 * Conditions that don't hold hand `listed` a false or undefined in place of a text.
 */
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { DateText } from "../../../l10n/DateText.ts";
import { listed } from "../../../l10n/listed.ts";
import type { ChatSummary } from "../../../records/ChatSummary.ts";
import { isSecretChat } from "../../../tdlib/isSecretChat.ts";
import { chatDisplayTitle } from "../../model/chatDisplayTitle.ts";
import { heardBeginning } from "./heardBeginning.ts";

/** A chat's row in words: its badge, bell and pin are only drawn. */
export function chatRowLabel(chat: ChatSummary): string {
  // As with the drawn badge, a count goes before the mark, so a chat is never announced as both. A
  // draft replaces sender and message; without one, "Ann" and "Hi" become "Ann: Hi", and a missing
  // sender leaves "Hi" without a colon.
  const { unreadCount, isMarkedAsUnread, lastSenderName, lastMessageText } = chat;
  const draft = chat.draftText.trim();
  return listed(
    chatDisplayTitle(chat),
    isSecretChat(chat.chatId) && AppStrings.t("secretChatLabel"),
    unreadCount > 0 && AppStrings.t("chatListStateUnread", { value1: unreadCount }),
    unreadCount === 0 && isMarkedAsUnread && AppStrings.t("chatListStateMarkedUnread"),
    chat.isMuted && AppStrings.t("chatListStateMuted"),
    chat.isPinned && !chat.isProxySponsored && AppStrings.t("chatListStatePinned"),
    chat.isProxySponsored && AppStrings.t("chatListProxySponsor"),
    heardBeginning(
      draft
        ? `${AppStrings.t("commonUiDraftBadge")} ${draft}`
        : [lastSenderName, lastMessageText].filter(Boolean).join(": "),
    ),
    DateText.listLabel(chat.lastMessageDate),
    chat.lastMessage?.isFailed && AppStrings.t("chatListStateNotSent"),
  );
}
