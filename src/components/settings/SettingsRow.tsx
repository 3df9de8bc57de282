import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import styles from "./SettingsRow.module.css";
import { WaitingMark } from "./WaitingMark.tsx";

interface SettingsRowProps {
  /** Key or text, as `value` and `detail` are. */
  title: string;
  value?: string;
  /** How many new things wait behind the row. */
  badge?: string;
  /** Below the title, for what is too long beside it. */
  detail?: string;
  leading?: ReactNode;
  /** Without it the row can only be read. */
  onTap?: () => void;
  /** True when absent, for a row that can be tapped. */
  chevron?: boolean;
  disabled?: boolean;
  /** Something is being fetched or done: that is shown instead of the value, and taps do nothing. */
  isBusy?: boolean;
  /** The value is the user's own, and Telegram doesn't have it yet. */
  isWaiting?: boolean;
  isDestructive?: boolean;
  /** What it opens is shown beside the list. */
  isCurrent?: boolean;
}

export function SettingsRow(props: SettingsRowProps) {
  const { title, detail, value = "", badge, leading, onTap, disabled } = props;
  const { chevron = onTap !== undefined, isBusy, isWaiting, isDestructive, isCurrent } = props;
  const { l10n } = useL10n();
  const content = (
    <>
      {leading}
      <span className={styles.texts}>
        <span className={classNames(styles.title, leading ? text.bodyLarge : text.body)}>{l10n(title)}</span>
        {detail && <span className={classNames(styles.detail, text.footnote)}>{l10n(detail)}</span>}
      </span>
      <span className={classNames(styles.value, text.footnote)}>{!isBusy && keepUnits(l10n(value))}</span>
      {badge && <span className={classNames(styles.badge, text.caption)}>{badge}</span>}
      {isWaiting && <WaitingMark />}
      {isBusy && <ProgressRing size={17} />}
      {chevron && <AppIcon className={styles.chevron} icon="chevronRight" size={17} />}
    </>
  );
  if (!onTap) {
    return (
      <div className={styles.row} aria-busy={isBusy}>
        {content}
      </div>
    );
  }
  return (
    <Pressable
      className={classNames(styles.row, isDestructive && styles.destructive, isCurrent && styles.current)}
      // A button that is really disabled loses the keyboard.
      aria-disabled={isBusy}
      aria-busy={isBusy}
      aria-pressed={isCurrent || undefined}
      onTap={isBusy ? undefined : onTap}
      disabled={disabled}
    >
      {content}
    </Pressable>
  );
}

/** "6 months" isn't torn apart. */
const keepUnits = (text: string) => text.replace(/(\d) (?=\p{L})/gu, "$1\u00a0");
