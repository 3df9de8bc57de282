import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useDateText } from "../../../l10n/useDateText.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { compactViewCount } from "./compactViewCount.ts";
import styles from "./MetaRow.module.css";

interface MetaRowProps {
  message: ChatMessage;
  isOutgoing: boolean;
  isRead: boolean;
  className?: string;
}

/** When a message was sent, and what became of it. In a text it takes the end of the last line. */
export function MetaRow({ message, isOutgoing, isRead, className }: MetaRowProps) {
  const { bubbleLabel } = useDateText();
  return (
    <span className={classNames(styles.meta, className)}>
      {message.viewCount > 0 && (
        <>
          <AppIcon icon="eye" size={12} />
          <span className={styles.views}>{compactViewCount(message.viewCount)}</span>
        </>
      )}
      {message.isEdited && <AppIcon icon="pencil" size={11} />}
      {bubbleLabel(message.date)}
      {(isOutgoing || isPending(message)) && <DeliveryMark message={message} isRead={isRead} />}
    </span>
  );
}

/** Told of every message, also where nobody's reading is shown, as in a channel. */
function isPending({ isFailed, isSending, isEditUnderWay }: ChatMessage): boolean {
  return isFailed || isSending || isEditUnderWay === true;
}

function DeliveryMark({ message, isRead }: { message: ChatMessage; isRead: boolean }) {
  if (message.isFailed) {
    return (
      <span className={styles.failed}>
        <AppIcon icon="warningCircleSolid" size={13} color="#ff5a5a" />
      </span>
    );
  }
  if (message.isSending || message.isEditUnderWay) return <AppIcon icon="clock" size={12} />;
  return <AppIcon icon={isRead ? "checkDouble" : "check"} size={isRead ? 15 : 13} />;
}
