import type * as td from "../../../protocol/generated/td.ts";
import { lastMessageText } from "../../chats/model/lastMessageText.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { People } from "../../people/People.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { ForumTopic } from "./ForumTopic.ts";

interface TopicSurroundings {
  readonly chatId: number;
  readonly isPinned: boolean;
  /** As the user chose, or else the forum. */
  readonly isMuted: (settings: td.chatNotificationSettings) => boolean;
  readonly people: People;
  readonly unwanted: UnwantedMessages;
}

/** A topic as views show it. */
export function topicRow(topic: td.forumTopic, around: TopicSurroundings): ForumTopic {
  const { info, last_message: last } = topic;
  const { chatId, people } = around;
  const lastMessage = last && TDParse.message(last);
  const isRead = lastMessage !== undefined && lastMessage.id <= topic.last_read_inbox_message_id;
  return {
    chatId,
    id: info.forum_topic_id,
    name: TDParse.plainName(info.name),
    iconCustomEmojiId: BigInt(info.icon.custom_emoji_id),
    iconColor: info.icon.color,
    isGeneral: info.is_general,
    isClosed: info.is_closed,
    isHidden: info.is_hidden,
    isOwn: info.is_outgoing,
    isPinned: around.isPinned,
    isMuted: around.isMuted(topic.notification_settings),
    unreadCount: isRead ? 0 : topic.unread_count,
    lastReadInboxMessageId: topic.last_read_inbox_message_id,
    lastReadOutboxMessageId: topic.last_read_outbox_message_id,
    lastMessage,
    lastMessageText: lastMessageText(lastMessage, last?.content, around.unwanted),
    lastSenderName: lastMessage?.isOutgoing
      ? AppStrings.t("chatMeLabel")
      : people.party(lastMessage?.senderId ?? 0)?.name,
    draft: topic.draft_message,
    draftText: TDParse.draftText(topic.draft_message),
  };
}

/** Those to be shown, pinned ones first: in the order in which `pinned` names them, behind one that is new there. */
export function inOrder(topics: Iterable<ForumTopic>, pinned: readonly number[]): readonly ForumTopic[] {
  const rank = ({ id }: ForumTopic) => pinned.indexOf(id);
  return [...topics]
    .filter(({ isHidden }) => !isHidden)
    .sort((a, b) => {
      if (a.isPinned !== b.isPinned) return a.isPinned ? -1 : 1;
      return a.isPinned ? rank(a) - rank(b) : newestOf(b) - newestOf(a) || b.id - a.id;
    });
}

/** When something was last written in the topic, also by the user and not sent yet. */
function newestOf({ lastMessage, draft }: ForumTopic): number {
  return Math.max(lastMessage?.date ?? 0, draft?.date ?? 0);
}
