import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { FormattedText } from "../../richText/FormattedText.tsx";
import styles from "./TranslationBlock.module.css";

/** The message in another language, or that it is on its way. */
export function TranslationBlock({ message }: { message: ChatMessage }) {
  const { l10n } = useL10n();
  return (
    <div className={styles.block}>
      {message.isTranslating ? (
        <span className={styles.waiting}>
          <ProgressRing size={13} color="var(--text-secondary)" />
          {l10n("messageBubbleTranslating")}
        </span>
      ) : (
        <>
          <div className={styles.heading}>{l10n("messageActionTranslate")}</div>
          <FormattedText text={message.translationText ?? ""} entities={message.translationEntities} />
        </>
      )}
    </div>
  );
}
