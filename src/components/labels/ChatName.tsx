import { useL10n } from "../../l10n/useL10n.ts";
import { isSecretChat } from "../../tdlib/isSecretChat.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import styles from "./ChatName.module.css";

interface ChatNameProps {
  /** Absent for a person who has no chat yet. */
  chatId: number | undefined;
  name: string;
}

/** A chat's name on one line. A lock tells the secret chat with somebody from the ordinary one. */
export function ChatName({ chatId, name }: ChatNameProps) {
  const { l10n } = useL10n();
  return (
    <span className={styles.line}>
      <span dir="auto" className={text.oneLine}>
        {name}
      </span>
      {chatId !== undefined && isSecretChat(chatId) && (
        <AppIcon
          icon="lockSolid"
          size={13}
          color="var(--color-secondary-label)"
          label={l10n("secretChatLabel")}
          className={styles.mark}
        />
      )}
    </span>
  );
}
