import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { SwitchMark } from "../controls/SwitchMark.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import { useToggle } from "../pressable/useToggle.ts";
import styles from "./SettingsRow.module.css";

interface SettingsSwitchRowProps {
  /** Key or text. */
  title: string;
  /** Below the title; key or text. */
  detail?: string;
  value: boolean;
  /** Asks the owner for the other value; the row shows it once the owner did so. */
  onChange: (value: boolean) => void;
  leading?: ReactNode;
  disabled?: boolean;
  /** The last change is still under way: taps do nothing. */
  isBusy?: boolean;
}

export function SettingsSwitchRow(props: SettingsSwitchRowProps) {
  const { title, detail, value, onChange, leading, disabled, isBusy } = props;
  const { l10n } = useL10n();
  const toggle = useToggle(value, onChange);
  return (
    <Pressable
      className={styles.row}
      role="switch"
      aria-checked={value}
      aria-disabled={isBusy}
      onTap={isBusy ? undefined : toggle}
      disabled={disabled}
    >
      {leading}
      <span className={styles.texts}>
        <span className={classNames(styles.title, leading ? text.bodyLarge : text.body)}>{l10n(title)}</span>
        {detail && <span className={classNames(styles.detail, text.footnote)}>{l10n(detail)}</span>}
      </span>
      <SwitchMark isOn={value} className={styles.switch} />
    </Pressable>
  );
}
