import { Fragment } from "react";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { BotCommandOption, BotMenuInfo } from "../../model/records/BotMenuInfo.ts";
import styles from "./bot.module.css";

/** Lists a bot's mini app, if there is one, and its commands; resolves with what the user chose. */
export function chooseFromBotMenu(
  webApp: BotMenuInfo | undefined,
  commands: readonly BotCommandOption[],
): Promise<BotCommandOption | "webApp" | undefined> {
  return showAdaptiveSheet<BotCommandOption | "webApp">(
    (close) => (
      <div className={styles.menu}>
        {webApp && (
          <MenuRow
            icon="menu"
            title={webApp.text || AppStrings.t("composerOpenMenu")}
            subtitle={webApp.address}
            onTap={() => close("webApp")}
          />
        )}
        {commands.map((option, index) => (
          <Fragment key={option.command}>
            {(webApp || index > 0) && <InsetDivider inset={56} />}
            <MenuRow
              icon="command"
              title={`/${option.command}`}
              subtitle={option.description}
              onTap={() => close(option)}
            />
          </Fragment>
        ))}
      </div>
    ),
    { label: AppStrings.t("chatMenu") },
  );
}

interface MenuRowProps {
  icon: AppIconName;
  title: string;
  subtitle: string;
  onTap: () => void;
}

function MenuRow({ icon, title, subtitle, onTap }: MenuRowProps) {
  return (
    <DesktopClickable className={styles.menuRow} onTap={onTap}>
      <AppIcon icon={icon} size={22} color="var(--brand)" />
      <span className={styles.lines}>
        <span dir="auto" className={styles.title}>
          {title}
        </span>
        {subtitle.trim() !== "" && (
          <span dir="auto" className={styles.subtitle}>
            {subtitle}
          </span>
        )}
      </span>
    </DesktopClickable>
  );
}
