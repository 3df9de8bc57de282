import { fillUnderWhite } from "../../theme/colors/fillUnderWhite.ts";
import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";
import styles from "./SettingsBadge.module.css";

/** The coloured sign before a row's title. */
export function SettingsBadge({ icon, color = "#34a2df" }: { icon: AppIconName; color?: string }) {
  return (
    <span className={styles.badge} style={{ background: fillUnderWhite(color) }}>
      <AppIcon icon={icon} size={15} />
    </span>
  );
}
