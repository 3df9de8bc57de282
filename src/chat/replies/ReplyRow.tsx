import { useMemo } from "react";
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { useBeginning } from "../beginning/useBeginning.ts";
import { ShowMore } from "../bubbles/buttons/ShowMore.tsx";
import { TelegramRichText } from "../richText/TelegramRichText.tsx";
import { messageLabel } from "../screen/entries/messageLabel.ts";
import styles from "./ReplyRow.module.css";

interface ReplyRowProps {
  message: ChatMessage;
  /** Whom it answers, when that isn't the thread itself. */
  answered?: ChatMessage;
  /** The user wants to answer it. */
  onAnswer?: (message: ChatMessage) => void;
  className?: string;
}

/** One answer in a thread. */
export function ReplyRow({ message, answered, onAnswer, className }: ReplyRowProps) {
  const { l10n, t } = useL10n();
  const { senderId = 0 } = message;
  const { shown, showMore } = useBeginning(useMemo(() => [message], [message]));
  const name = usePeople(senderId, (people) => people.nameOf(senderId));
  const answeredId = answered?.senderId ?? 0;
  const answeredName = usePeople(answeredId, (people) => people.nameOf(answeredId));
  const photo = usePeople(senderId, (people) => people.party(senderId)?.photo);
  const canAnswer = onAnswer !== undefined && !message.isSending && !message.isFailed;
  return (
    <article
      className={classNames(styles.reply, className)}
      // A list leads the keyboard from answer to answer.
      tabIndex={-1}
      aria-label={messageLabel([message], { chatTitle: name, isRead: false })}
      data-protected={message.isProtected}
    >
      <PhotoAvatar title={name} photo={photo} size={36} />
      <div className={styles.box}>
        <div className={styles.line}>
          <span dir="auto" className={classNames(text.footnote, text.oneLine, styles.name)}>
            {name}
          </span>
          {message.isSending && <AppIcon icon="clock" size={12} label={l10n("momentsSending")} />}
          {message.isFailed && (
            <AppIcon
              icon="warningCircle"
              size={14}
              color="var(--tag-red)"
              label={refusalText(message.failureReason ?? "") || l10n("refusedByTelegram")}
            />
          )}
          <time className={classNames(text.caption, styles.time)}>{DateText.listLabel(message.date)}</time>
          {canAnswer && (
            <IconButton
              icon="reply"
              label={t("momentsReplyToUser", { value1: name })}
              size={16}
              target={28}
              className={styles.answer}
              onTap={() => onAnswer(message)}
            />
          )}
        </div>
        {answered && (
          <span dir="auto" className={classNames(text.footnote, text.oneLine, styles.answered)}>
            {t("momentsReplyPrefix", { value1: answeredName })}
          </span>
        )}
        <TelegramRichText
          className={text.body}
          text={shown[0]!.text || l10n("chatSearchMessageResultLabel")}
          entities={shown[0]!.textEntities}
        />
        {showMore && <ShowMore onTap={showMore} />}
      </div>
    </article>
  );
}
