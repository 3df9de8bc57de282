import { Fragment, type ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Choices } from "../controls/Choices.tsx";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import { InsetDivider } from "./InsetDivider.tsx";
import styles from "./SettingsChoices.module.css";

export interface SettingsChoice<T> {
  readonly id: T;
  /** Key or text, as `detail` is. */
  readonly label: string;
  readonly detail?: string;
  readonly leading?: ReactNode;
}

interface SettingsChoicesProps<T> {
  /** What is chosen; key or text. */
  label: string;
  options: readonly SettingsChoice<T>[];
  /** None has the mark when it is undefined. */
  chosen: T | undefined;
  onChoose: (id: T) => void;
  /** Where the lines between the rows begin. */
  inset?: number;
  /** Choosing ends the list: then the arrow keys don't choose. */
  endsByChoosing?: boolean;
}

/** Rows of which one is chosen. */
export function SettingsChoices<T extends string | number>(props: SettingsChoicesProps<T>) {
  const { label, options, chosen, onChoose, inset, endsByChoosing } = props;
  const { l10n } = useL10n();
  const rows = (
    <>
      {options.map(({ id, label: name, detail, leading }, index) => (
        <Fragment key={id}>
          {index > 0 && <InsetDivider inset={inset} />}
          <Pressable
            className={styles.choice}
            {...(endsByChoosing
              ? { "aria-pressed": id === chosen }
              : { role: "radio", "aria-checked": id === chosen })}
            onTap={() => onChoose(id)}
          >
            {leading}
            <span className={styles.texts}>
              <span className={text.bodyLarge}>{l10n(name)}</span>
              {detail && <span className={classNames(styles.detail, text.footnote)}>{l10n(detail)}</span>}
            </span>
            {id === chosen && <AppIcon icon="check" size={18} color="var(--brand)" />}
          </Pressable>
        </Fragment>
      ))}
    </>
  );
  if (endsByChoosing) return rows;
  return (
    <Choices role="radiogroup" aria-label={l10n(label)}>
      {rows}
    </Choices>
  );
}
