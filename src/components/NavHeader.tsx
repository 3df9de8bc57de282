import { type ReactNode, useContext } from "react";
import { classNames } from "../base/classNames.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { usePageBack, usePageTitleId } from "../navigation/usePage.ts";
import page from "../theme/page.module.css";
import text from "../theme/text.module.css";
import { FrostedBar } from "./frosted/FrostedBar.tsx";
import { AppIcon } from "./icons/AppIcon.tsx";
import styles from "./NavHeader.module.css";
import { MediaRouteContext } from "./overlay/MediaRouteContext.ts";
import { DesktopClickable } from "./pressable/DesktopClickable.tsx";

interface NavHeaderProps {
  /** Key or text. */
  title: string;
  /** Instead of closing the page. */
  onBack?: () => void;
  /** Shows the back control where there is a page to go back to. */
  showBack?: boolean;
  trailing?: ReactNode;
}

/** The header of pushed screens. */
export function NavHeader({ title, onBack, showBack = true, trailing }: NavHeaderProps) {
  const { l10n } = useL10n();
  const pageBack = usePageBack();
  const closeRoute = useContext(MediaRouteContext);
  const back = onBack ?? (showBack ? (pageBack ?? closeRoute) : null);
  return (
    <FrostedBar className={classNames(page.top, styles.header)}>
      <div className={styles.content}>
        {back && (
          <DesktopClickable className={styles.back} cornerRadius={16} label={l10n("commonBack")} onTap={back}>
            <AppIcon icon="back" size={22} />
          </DesktopClickable>
        )}
        <h1 id={usePageTitleId()} className={classNames(styles.title, text.title)}>
          {l10n(title)}
        </h1>
        {trailing}
      </div>
    </FrostedBar>
  );
}
