/*
 * Offers the settings page and a switch between light and dark at the foot of the drawer. The
 * switch reads the brightness in effect, shows the opposite as its icon and label, and writes that
 * opposite to the theme controller.
 */
import { useFollowed } from "../../base/useFollowed.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { brightnessOfMode, listenToSystemBrightness } from "../../theme/colors/brightness.ts";
import text from "../../theme/text.module.css";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import styles from "./ProfileFoot.module.css";

/** The way to the settings, and the switch between day and night. */
export function ProfileFoot() {
  const theme = useThemeController();
  const mode = useTheme(({ mode }) => mode);
  // Derived from the mode and followed along with the system's brightness, so the icon stays right
  // when the system changes while the drawer is open.
  const isDark = useFollowed(listenToSystemBrightness, () => brightnessOfMode(mode) === "dark");
  return (
    <div className={styles.foot}>
      <FootButton icon="gear" label="profileSettings" onTap={() => void appNavigator.push("settings", {})} />
      <FootButton
        icon={isDark ? "sun" : "moon"}
        label={isDark ? "profileDayMode" : "profileNightMode"}
        onTap={() => {
          // Writes a definite mode: from dark it sets "light", and from light "dark".
          theme.mode = isDark ? "light" : "dark";
        }}
      />
    </div>
  );
}

interface FootButtonProps {
  icon: AppIconName;
  /**
   * Restricted to the three keys in use, so a mistyped label fails type checking.
   */
  label: "profileDayMode" | "profileNightMode" | "profileSettings";
  onTap: () => void;
}

function FootButton({ icon, label, onTap }: FootButtonProps) {
  const { l10n } = useL10n();
  return (
    <Pressable className={styles.button} onTap={onTap}>
      <AppIcon icon={icon} size={24} />
      <span className={text.caption}>{l10n(label)}</span>
    </Pressable>
  );
}
