import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { DateText } from "../../../l10n/DateText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { usePeople } from "../../../people/usePeople.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import styles from "./AudioSearchView.module.css";

interface AudioResultRowProps {
  message: ChatMessage;
  isSending: boolean;
  onChoose: () => void;
}

/** A piece of music that was found, and the chat that it is from. */
export function AudioResultRow({ message, isSending, onChoose }: AudioResultRowProps) {
  const { l10n } = useL10n();
  const { chatId = 0 } = message;
  const chat = usePeople(chatId, (people) => people.chat(chatId));
  const { title, performer, cover } = message.music!;
  return (
    <DesktopClickable className={styles.row} disabled={isSending} onTap={onChoose}>
      <span className={styles.cover}>
        {cover ? <TDImage image={cover} /> : <AppIcon icon="musicNoteSolid" size={24} />}
      </span>
      <span className={styles.lines}>
        <span className={styles.title} dir="auto">
          {title}
        </span>
        <span className={styles.about} dir="auto">
          {performer?.trim() || DateText.listLabel(message.date)}
        </span>
        <span className={styles.source}>
          <PhotoAvatar title={chat?.name ?? l10n("audioSearchChatTab")} photo={chat?.photo} size={16} />
          <span className={styles.chat} dir="auto">
            {chat?.name ?? l10n("audioSearchFetchingSource")}
          </span>
        </span>
      </span>
      {isSending ? (
        <ProgressRing size={18} />
      ) : (
        <AppIcon icon="sendTiltedSolid" size={18} color="var(--brand)" />
      )}
    </DesktopClickable>
  );
}
