import { classNames } from "../../base/classNames.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./SettingsSaveButton.module.css";

interface SettingsSaveButtonProps {
  isValid: boolean;
  isSaving: boolean;
  onTap: () => void;
  /** "Save" when absent. */
  label?: TextKey;
}

/** Stands beside the title of a form. */
export function SettingsSaveButton(props: SettingsSaveButtonProps) {
  const { isValid, isSaving, onTap, label = "accentColorPickerSave" } = props;
  const { l10n } = useL10n();
  return (
    <Pressable
      className={classNames(styles.save, text.bodyLarge)}
      label={l10n(label)}
      disabled={!isValid || isSaving}
      onTap={onTap}
    >
      {isSaving ? <ProgressRing /> : l10n(label)}
    </Pressable>
  );
}
