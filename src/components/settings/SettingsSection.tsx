import { type ReactNode, useId } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { SettingsCard } from "./SettingsCard.tsx";
import styles from "./SettingsSection.module.css";

interface SettingsSectionProps {
  /** Above the card; key or text, as `note` is. */
  title?: string;
  /** Below the card: what its settings do. */
  note?: string;
  /** Rows, with an `InsetDivider` between them. */
  children: ReactNode;
}

/** Settings that belong together, under one title. */
export function SettingsSection({ title, note, children }: SettingsSectionProps) {
  const { l10n } = useL10n();
  const id = useId();
  return (
    <section className={styles.section} aria-labelledby={title && id}>
      {title && (
        <h2 id={id} className={classNames(styles.title, text.footnote)}>
          {l10n(title)}
        </h2>
      )}
      <SettingsCard>{children}</SettingsCard>
      {note && <p className={classNames(styles.note, text.footnote)}>{l10n(note)}</p>}
    </section>
  );
}
