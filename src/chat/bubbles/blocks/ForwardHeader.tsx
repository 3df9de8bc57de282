import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import text from "../../../theme/text.module.css";
import styles from "./ForwardHeader.module.css";

/** Where a forwarded message came from. */
export function ForwardHeader({ name }: { name: string }) {
  const telegramText = useTelegramText();
  return (
    <div className={styles.header}>
      <AppIcon icon="forward" size={11} />
      <span dir="auto" className={text.oneLine}>
        {telegramText("messageBubbleForwardedFrom", { value1: name })}
      </span>
    </div>
  );
}
