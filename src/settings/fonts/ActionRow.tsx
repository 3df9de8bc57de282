/*
 * Draws a row with an icon, a title and, at its end, how the action stands. The end shows one
 * thing at a time: a ring while busy, else the status, else a chevron if one is asked for and the
 * row isn't disabled. The caller holds that state; the row only passes on the tap.
 */
import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useFocusHeir } from "../../components/rows/useFocusHeir.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./ActionRow.module.css";

interface ActionRowProps {
  icon: AppIconName;
  title: TextKey;
  isDestructive?: boolean;
  /**
   * Doesn't stop taps by itself; whoever wants no second start passes disabled too.
   */
  isBusy?: boolean;
  /** How it went, or why it can't be done now. */
  status?: TextKey;
  chevron?: boolean;
  disabled?: boolean;
  onTap: () => void;
}

/** A row of a card that does something. */
export function ActionRow(props: ActionRowProps) {
  // The element with the role status is there even when empty, because screen readers reliably
  // announce a change only in a live region that already exists.
  const { icon, title, isDestructive, isBusy, status, chevron, disabled, onTap } = props;
  const { l10n } = useL10n();
  const row = useFocusHeir<HTMLButtonElement>();
  return (
    <Pressable
      ref={row}
      className={classNames(styles.row, isDestructive && styles.destructive)}
      // Not disabled, which would take the focus away from whoever has just pressed it.
      aria-disabled={disabled || undefined}
      aria-busy={isBusy || undefined}
      onTap={disabled ? undefined : onTap}
    >
      <AppIcon icon={icon} size={20} />
      <span className={classNames(styles.title, text.body)}>{l10n(title)}</span>
      <span role="status" className={classNames(styles.status, text.footnote)}>
        {isBusy ? <ProgressRing size={18} /> : status && l10n(status)}
      </span>
      {chevron && !isBusy && !status && !disabled && (
        <AppIcon icon="chevronRight" size={17} color="var(--color-tertiary-label)" />
      )}
    </Pressable>
  );
}
