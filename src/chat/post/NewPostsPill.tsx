import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../components/pressable/DesktopClickable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import floating from "../screen/overlays/floating.module.css";
import styles from "./NewPostsPill.module.css";

/** Posts that arrived wait here until the reader wants them. */
export function NewPostsPill({ count, onTap }: { count: number; onTap: () => void }) {
  const { t } = useL10n();
  return (
    <div className={styles.floating} role="status">
      {count > 0 && (
        <DesktopClickable
          className={classNames(text.footnote, floating.banner, styles.pill)}
          cornerRadius={28}
          onTap={onTap}
        >
          <AppIcon icon="arrowUp" size={14} color="var(--brand)" />
          {t("momentsNewPostsCount", { value1: count })}
        </DesktopClickable>
      )}
    </div>
  );
}
