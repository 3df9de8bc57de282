import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./SettingsRow.module.css";

interface SettingsRowProps {
  /** Key or text, as `value` and `detail` are. */
  title: string;
  value?: string;
  /** Below the title, for what is too long beside it. */
  detail?: string;
  leading?: ReactNode;
  onTap?: () => void;
  chevron?: boolean;
  height?: number;
  /** Room before the first thing in the row. */
  inset?: number;
  disabled?: boolean;
}

export function SettingsRow(props: SettingsRowProps) {
  const {
    title,
    value = "",
    detail,
    leading,
    onTap,
    chevron = true,
    height = 52,
    inset = 16,
    disabled,
  } = props;
  const { l10n } = useL10n();
  return (
    <Pressable
      className={styles.row}
      style={{ minHeight: height, paddingLeft: inset }}
      onTap={onTap}
      disabled={disabled}
    >
      {leading}
      <span className={classNames(styles.title, text.body)}>
        {l10n(title)}
        {detail && <span className={classNames(styles.detail, text.footnote)}>{l10n(detail)}</span>}
      </span>
      <span className={classNames(styles.value, text.oneLine, text.footnote)}>{l10n(value)}</span>
      {chevron && <AppIcon className={styles.chevron} icon="chevronRight" size={17} />}
    </Pressable>
  );
}
