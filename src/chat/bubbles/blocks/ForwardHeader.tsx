import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { sentenceParts } from "../../../l10n/sentenceParts.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import text from "../../../theme/text.module.css";
import styles from "./ForwardHeader.module.css";

/** Where a forwarded message came from. */
export function ForwardHeader({ name }: { name: string }) {
  const telegramText = useTelegramText();
  return (
    <div className={styles.header}>
      <AppIcon icon="forward" size={11} />
      <span className={styles.sentence}>
        {sentenceParts(telegramText("messageBubbleForwardedFrom", { value1: name })).map((part, index) => (
          <span key={index} dir={part.isName ? "auto" : undefined} className={text.oneLine}>
            {part.text}
          </span>
        ))}
      </span>
    </div>
  );
}
