import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Pressable } from "../pressable/Pressable.tsx";
import { SettingsCard } from "./SettingsCard.tsx";
import styles from "./SettingsDangerCard.module.css";

interface SettingsDangerCardProps {
  /** Key or text. */
  label: string;
  onTap: () => void;
  disabled?: boolean;
}

/** A card of its own for what ends or deletes something. */
export function SettingsDangerCard({ label, onTap, disabled }: SettingsDangerCardProps) {
  const { l10n } = useL10n();
  return (
    <SettingsCard>
      <Pressable className={classNames(styles.action, text.bodyLarge)} onTap={onTap} disabled={disabled}>
        {l10n(label)}
      </Pressable>
    </SettingsCard>
  );
}
