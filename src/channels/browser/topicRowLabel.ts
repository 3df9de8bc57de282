/*
 * Puts into one text what TopicRow shows by marks, colours and position, from the name to a failed
 * last message. Each part is a phrase or a falsy value, and listed joins them.
 */
import { AppStrings } from "../../l10n/AppStrings.ts";
import { DateText } from "../../l10n/DateText.ts";
import { listed } from "../../l10n/listed.ts";
import type { ForumTopic } from "../topics/ForumTopic.ts";

/** A topic's row in words: its badge, bell, pin and lock are only drawn. */
export function topicRowLabel(topic: ForumTopic): string {
  const { name, unreadCount, isMuted, isPinned, isClosed, lastSenderName, lastMessageText } = topic;
  const draft = topic.draftText.trim();
  // A draft replaces the last message here as it does in the row. Sender "Ann" with text "Hi"
  // gives "Ann: Hi", and without a sender just "Hi".
  return listed(
    name,
    unreadCount > 0 && AppStrings.t("chatListStateUnread", { value1: unreadCount }),
    isMuted && AppStrings.t("chatListStateMuted"),
    isPinned && AppStrings.t("chatListStatePinned"),
    isClosed && AppStrings.t("chatTopicClosed"),
    draft
      ? `${AppStrings.t("commonUiDraftBadge")} ${draft}`
      : [lastSenderName, lastMessageText].filter(Boolean).join(": "),
    topic.lastMessage && DateText.listLabel(topic.lastMessage.date),
    topic.lastMessage?.isFailed && AppStrings.t("chatListStateNotSent"),
  );
}
