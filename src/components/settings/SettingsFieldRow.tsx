import type { ComponentProps } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { TextField } from "../controls/TextField.tsx";
import styles from "./SettingsFieldRow.module.css";

interface SettingsFieldRowProps extends ComponentProps<typeof TextField> {
  /** Key or text. */
  label: string;
}

/** A row of a settings card in which a technical value is typed: nothing corrects it. */
export function SettingsFieldRow({ label, ...field }: SettingsFieldRowProps) {
  const { l10n } = useL10n();
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the field inside is its control
    <label className={classNames(styles.row, text.body)}>
      <span className={styles.label}>{l10n(label)}</span>
      <TextField
        aria-label={l10n(label)}
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        {...field}
        className={styles.field}
      />
    </label>
  );
}
