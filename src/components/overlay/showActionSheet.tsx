import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Button } from "../controls/Button.tsx";
import { AppIcon } from "../icons/AppIcon.tsx";
import type { Overlay } from "./Overlay.ts";
import styles from "./showActionSheet.module.css";
import { showAdaptiveSheet } from "./showAdaptiveSheet.tsx";

interface ActionOption<T> {
  readonly value: T;
  /** Key or text. */
  readonly label: string;
  /** It is so already. */
  readonly isSelected?: boolean;
}

/** Offers a few choices above a button that cancels; resolves with the chosen one's value. */
export function showActionSheet<T>(
  options: readonly ActionOption<T>[],
  /** Key or text. */
  title?: string,
  overlay?: Overlay,
): Promise<T | undefined> {
  return showAdaptiveSheet<T>((close) => <ActionSheet title={title} options={options} onChoose={close} />, {
    overlay,
  });
}

function ActionSheet<T>(props: {
  title?: string;
  options: readonly ActionOption<T>[];
  onChoose: (value?: T) => void;
}) {
  const { title, options, onChoose } = props;
  const { l10n } = useL10n();
  return (
    <div className={styles.options}>
      {title && <h2 className={classNames(styles.title, text.title)}>{l10n(title)}</h2>}
      {options.map(({ value, label, isSelected }) => (
        <Button key={label} className={styles.option} aria-pressed={isSelected} onTap={() => onChoose(value)}>
          {l10n(label)}
          {isSelected && <AppIcon className={styles.mark} icon="check" size={18} />}
        </Button>
      ))}
      <Button className={styles.cancel} autoFocus onTap={() => onChoose()}>
        {l10n("countryPickerCancel")}
      </Button>
    </div>
  );
}
