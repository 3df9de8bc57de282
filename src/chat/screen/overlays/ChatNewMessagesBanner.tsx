/*
 * Draws a floating banner with the number of new messages and an arrow that points to where they
 * are.
 */
import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import styles from "./floating.module.css";

interface ChatNewMessagesBannerProps {
  count: number;
  /** Down to the newest messages, else up to the first unread one. */
  leadsDown: boolean;
  onTap: () => void;
}

/**
 * It keeps no state and shows any count it is given, even 0, so whoever renders it decides when it
 * appears and must keep leadsDown in line with what onTap does.
 */
export function ChatNewMessagesBanner({ count, leadsDown, onTap }: ChatNewMessagesBannerProps) {
  const { t } = useL10n();
  return (
    <DesktopClickable className={classNames(text.footnote, styles.banner)} cornerRadius={28} onTap={onTap}>
      <AppIcon icon={leadsDown ? "arrowDown" : "arrowUp"} size={14} color="var(--brand)" />
      {t("chatNewMessagesCount", { value1: count })}
    </DesktopClickable>
  );
}
