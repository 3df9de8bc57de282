import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import styles from "./ReplyQuote.module.css";

interface ReplyQuoteProps {
  message: ChatMessage;
  interactions: BubbleInteractions;
}

/** The message that this one answers; a tap goes there. */
export function ReplyQuote({ message, interactions }: ReplyQuoteProps) {
  const { replyToMessageId, replyToSenderName, replyToText } = message;
  const date = DateText.separatorLabel(message.replyToDate ?? 0);
  return (
    <Pressable
      className={styles.quote}
      onTap={() => replyToMessageId !== undefined && interactions.onJumpToMessage(replyToMessageId)}
    >
      <span className={styles.lines}>
        <span dir="auto" className={styles.title}>
          {replyToSenderName && <b>{replyToSenderName}</b>}
          {replyToSenderName && date && " "}
          {date}
        </span>
        <span dir="auto" className={styles.text}>
          {replyToText}
        </span>
      </span>
      <AppIcon icon="reply" size={18} className={styles.glyph} />
    </Pressable>
  );
}
