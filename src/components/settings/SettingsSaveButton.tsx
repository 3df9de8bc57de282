import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./SettingsSaveButton.module.css";

interface SettingsSaveButtonProps {
  isValid: boolean;
  isSaving: boolean;
  onTap: () => void;
}

/** Stands beside the title of a form. */
export function SettingsSaveButton({ isValid, isSaving, onTap }: SettingsSaveButtonProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={classNames(styles.save, text.bodyLarge)}
      label={l10n("accentColorPickerSave")}
      disabled={!isValid || isSaving}
      onTap={onTap}
    >
      {isSaving ? <ProgressRing /> : l10n("accentColorPickerSave")}
    </Pressable>
  );
}
