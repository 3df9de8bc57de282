import { classNames } from "../base/classNames.ts";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import { ProgressRing } from "./controls/ProgressRing.tsx";
import styles from "./HeaderAction.module.css";
import { Pressable } from "./pressable/Pressable.tsx";

interface HeaderActionProps {
  /** Key or text. */
  label: string;
  /** It is being done, and can't be asked for again. */
  isBusy?: boolean;
  disabled?: boolean;
  /** Stands beside the one that most people want. */
  isSecond?: boolean;
  onTap: () => void;
}

/** What a page is there for, in words beside its title: save, done, skip. */
export function HeaderAction({ label, isBusy, disabled, isSecond, onTap }: HeaderActionProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={classNames(styles.action, isSecond && styles.second, text.bodyLarge)}
      label={l10n(label)}
      aria-busy={isBusy}
      // A button that is really disabled loses the keyboard, and a refusal would leave it nowhere.
      aria-disabled={isBusy}
      disabled={disabled}
      onTap={isBusy ? undefined : onTap}
    >
      {isBusy ? <ProgressRing /> : l10n(label)}
    </Pressable>
  );
}
