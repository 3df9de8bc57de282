import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { FormattedTextView } from "../../richText/FormattedTextView.tsx";
import styles from "./TranslationBlock.module.css";

interface TranslationBlockProps {
  message: ChatMessage;
  onCommand?: (command: string) => void;
}

/** The message in another language, or that it is on its way; nothing unless somebody asked for it. */
export function TranslationBlock(props: TranslationBlockProps) {
  const { isTranslating, translationText } = props.message;
  return isTranslating || translationText ? <Translation {...props} /> : null;
}

function Translation({ message, onCommand }: TranslationBlockProps) {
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
          <FormattedTextView
            text={message.translationText ?? ""}
            entities={message.translationEntities}
            onCommand={onCommand}
          />
        </>
      )}
    </div>
  );
}
