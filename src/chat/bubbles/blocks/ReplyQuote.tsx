import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import text from "../../../theme/text.module.css";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import styles from "./ReplyQuote.module.css";

interface ReplyQuoteProps {
  message: ChatMessage;
  interactions: BubbleInteractions;
}

/** The message that this one answers; a tap goes there. */
export function ReplyQuote({ message, interactions }: ReplyQuoteProps) {
  const { l10n } = useL10n();
  const { replyToMessageId, replyToSenderName, replyToText, replyToIsDeleted } = message;
  const date = DateText.separatorLabel(message.replyToDate ?? 0);
  return (
    <Pressable
      className={styles.quote}
      data-aside
      disabled={replyToIsDeleted || replyToMessageId === undefined}
      onTap={() => interactions.onOpenReplied(message)}
    >
      <span className={styles.lines}>
        {(replyToSenderName || date) && (
          <span className={styles.title}>
            {replyToSenderName && (
              <b dir="auto" className={text.oneLine}>
                {replyToSenderName}
              </b>
            )}
            {replyToSenderName && date && " "}
            {date && <span>{date}</span>}
          </span>
        )}
        <span dir="auto" className={classNames(text.twoLines, text.toRead, styles.text)}>
          {replyToIsDeleted ? l10n("messageReplyDeleted") : replyToText}
        </span>
      </span>
      <AppIcon icon="reply" size={18} className={styles.glyph} />
    </Pressable>
  );
}
