import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../components/pressable/DesktopClickable.tsx";
import { formatNumber } from "../../l10n/formats.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import floating from "../screen/overlays/floating.module.css";
import { WayThere } from "../screen/overlays/WayThere.tsx";
import styles from "./NewPostsPill.module.css";

interface NewPostsPillProps {
  count: number;
  /** There may be more of them than were counted. */
  hasMore?: boolean;
  /** The reader wants them, and they are on their way. */
  isLoading?: boolean;
  onTap: () => void;
  focusList: () => void;
}

/** Posts that arrived wait here until the reader wants them. */
export function NewPostsPill({ count, hasMore, isLoading, onTap, focusList }: NewPostsPillProps) {
  const { l10n, t } = useL10n();
  return (
    <div className={styles.floating} role="status">
      {count > 0 && (
        <WayThere focusList={focusList}>
          <DesktopClickable
            className={classNames(text.footnote, floating.banner, styles.pill)}
            cornerRadius={28}
            onTap={onTap}
          >
            {isLoading ? (
              <ProgressRing size={14} label={l10n("topicChatLoading")} />
            ) : (
              <AppIcon icon="arrowUp" size={14} color="var(--brand)" />
            )}
            {t("momentsNewPostsCount", { value1: `${formatNumber(count)}${hasMore ? "+" : ""}` })}
          </DesktopClickable>
        </WayThere>
      )}
    </div>
  );
}
