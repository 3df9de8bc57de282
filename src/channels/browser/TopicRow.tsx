/*
 * Draws one topic as an icon and two lines: the name with its marks and the time, then a draft or
 * the last message with a badge or pin. It keeps no state and handles no taps; TopicsPane wraps it
 * in a tap target and gives topicRowHeight to its virtual list, so a change to the row's height
 * has to be made in that constant too.
 */
import { classNames } from "../../base/classNames.ts";
import { TopicIcon } from "../../chat/TopicIcon.tsx";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { ChatPreviewText } from "../../components/labels/ChatPreviewText.tsx";
import { LastMessageTime } from "../../components/labels/LastMessageTime.tsx";
import { useDateText } from "../../l10n/useDateText.ts";
import text from "../../theme/text.module.css";
import type { ForumTopic } from "../topics/ForumTopic.ts";
import styles from "./TopicRow.module.css";

/** With the space around the row. */
export const topicRowHeight = 62;

/** One topic of the list. */
export function TopicRow({ topic }: { topic: ForumTopic }) {
  const { listLabel } = useDateText();
  const { lastMessage, isMuted, isPinned } = topic;
  // A draft counts only if something is left after trimming, and then it stands in place of the
  // last message. At the end of the second line unread messages win over the pin: a pinned topic
  // with 3 unread shows the badge, with 0 the pin, while the pinned style of the row stays in both
  // cases.
  return (
    <div className={classNames(styles.row, isPinned && styles.pinned)}>
      <TopicIcon topic={topic} size={28} />
      <span className={classNames(text.lines, styles.texts)}>
        <span className={styles.line}>
          <span dir="auto" className={classNames(text.bodyLarge, text.oneLine, styles.name)}>
            {topic.name}
          </span>
          {topic.isClosed && <AppIcon icon="lockSolid" size={13} />}
          {isMuted && <AppIcon icon="bellOffSolid" size={13} />}
          <LastMessageTime
            label={lastMessage ? listLabel(lastMessage.date) : ""}
            isFailed={lastMessage?.isFailed}
            className={styles.time}
          />
        </span>
        <span className={styles.line}>
          <span className={styles.preview}>
            {topic.draftText.trim() ? (
              <ChatPreviewText preview={topic.draftText} isDraft />
            ) : (
              <ChatPreviewText sender={topic.lastSenderName} preview={topic.lastMessageText} />
            )}
          </span>
          {topic.unreadCount > 0 ? (
            <UnreadBadge count={topic.unreadCount} muted={isMuted} />
          ) : (
            isPinned && <AppIcon icon="pinSolid" size={12} />
          )}
        </span>
      </span>
    </div>
  );
}
