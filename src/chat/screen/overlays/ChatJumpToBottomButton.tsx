/*
 * Draws a floating button that holds nothing but an arrow, so the label is what gives it a name;
 * where a tap scrolls to is up to the caller's onTap.
 */
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./floating.module.css";

/** Leads back to the newest messages. */
export function ChatJumpToBottomButton({ onTap }: { onTap: () => void }) {
  const { l10n } = useL10n();
  return (
    <DesktopClickable
      className={styles.jump}
      cornerRadius={20}
      label={l10n("chatJumpToLatest")}
      onTap={onTap}
    >
      <AppIcon icon="arrowDown" size={22} />
    </DesktopClickable>
  );
}
