import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";
import styles from "./EmptyState.module.css";

interface EmptyStateProps {
  /** Key or text. */
  title: string;
  icon: AppIconName;
  compact?: boolean;
}

/** Says, in the middle of the space it is given, why there is nothing to see. */
export function EmptyState({ title, icon, compact = false }: EmptyStateProps) {
  const { l10n } = useL10n();
  return (
    <div className={classNames(text.body, styles.state, compact && styles.compact)}>
      <AppIcon icon={icon} size={compact ? 28 : 48} />
      <span>{l10n(title)}</span>
    </div>
  );
}
