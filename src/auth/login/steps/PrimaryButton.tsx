import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import text from "../../../theme/text.module.css";
import styles from "./PrimaryButton.module.css";

/** Why there is nothing else to do in a step without fields. */
export const noticeId = "login-notice";

interface PrimaryButtonProps {
  /** Key or text. */
  title: string;
  isValid: boolean;
  /** It has the keyboard from the start, in a step without fields. */
  autoFocus?: boolean;
  onTap: () => void;
}

/** The button that takes a login step to the next one. It turns while Telegram is being asked. */
export function PrimaryButton({ title, isValid, autoFocus, onTap }: PrimaryButtonProps) {
  const { l10n } = useL10n();
  const isBusy = useSelector(useModels().auth, (auth) => auth.busy);
  return (
    <Pressable
      type="submit"
      autoFocus={autoFocus}
      // Where one goes on when the step has no field.
      data-autofocus
      className={styles.button}
      label={l10n(title)}
      aria-busy={isBusy}
      aria-describedby={autoFocus ? noticeId : undefined}
      disabled={!isValid}
      // Switched off, it would lose the keyboard.
      onTap={isBusy ? undefined : onTap}
    >
      <FrostedSurface
        cornerRadius={24}
        border
        tint={isValid ? "var(--brand-fill)" : "var(--color-control-fill)"}
        className={classNames(styles.surface, text.bodyLarge)}
      >
        {isBusy ? <ProgressRing color="#fff" /> : l10n(title)}
      </FrostedSurface>
    </Pressable>
  );
}
