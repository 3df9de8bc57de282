import { classNames } from "../base/classNames.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import styles from "./creation.module.css";

interface DoneButtonProps {
  isBusy: boolean;
  disabled?: boolean;
  onTap: () => Promise<void>;
}

/** Stands beside the title. */
export function DoneButton({ isBusy, disabled = false, onTap }: DoneButtonProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={classNames(styles.done, text.bodyLarge)}
      label={l10n("addMembersDone")}
      aria-busy={isBusy}
      disabled={isBusy || disabled}
      onTap={() => void onTap()}
    >
      {isBusy ? <ProgressRing /> : l10n("addMembersDone")}
    </Pressable>
  );
}
