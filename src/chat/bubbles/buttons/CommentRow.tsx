import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import styles from "./buttons.module.css";

interface CommentRowProps {
  message: ChatMessage;
  onOpen: (message: ChatMessage) => void;
}

/** How many have commented on a post; leads to what they say. */
export function CommentRow({ message, onOpen }: CommentRowProps) {
  const { t } = useL10n();
  return (
    <Pressable className={styles.comments} onTap={() => onOpen(message)}>
      <AppIcon icon="comment" size={18} />
      <span className={styles.commentCount}>
        {t("momentsCommentCount", { value1: message.commentCount })}
      </span>
      <AppIcon icon="chevronRight" size={17} />
    </Pressable>
  );
}
