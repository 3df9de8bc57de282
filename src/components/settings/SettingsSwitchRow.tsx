import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { SwitchMark } from "../controls/SwitchMark.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./SettingsRow.module.css";

interface SettingsSwitchRowProps {
  /** Key or text. */
  title: string;
  value: boolean;
  /** Asks the owner for the other value; the row shows it once the owner did so. */
  onChange: (value: boolean) => void;
  leading?: ReactNode;
  height?: number;
  inset?: number;
  disabled?: boolean;
}

export function SettingsSwitchRow(props: SettingsSwitchRowProps) {
  const { title, value, onChange, leading, height = 56, inset = 16, disabled } = props;
  const { l10n } = useL10n();
  return (
    <Pressable
      className={styles.row}
      style={{ minHeight: height, paddingLeft: inset }}
      role="switch"
      aria-checked={value}
      onTap={() => onChange(!value)}
      disabled={disabled}
    >
      {leading}
      <span className={classNames(styles.title, text.body)}>{l10n(title)}</span>
      <SwitchMark isOn={value} className={styles.switch} />
    </Pressable>
  );
}
