import { type ReactNode, useId, useLayoutEffect, useRef } from "react";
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
  const [id, noteId] = [useId(), useId()];
  const section = useRef<HTMLElement>(null);
  // The keyboard goes from row to row: whoever doesn't see the note hears it with the first one.
  useLayoutEffect(() => {
    if (note) section.current!.querySelector("button, input")?.setAttribute("aria-describedby", noteId);
  });
  return (
    <section ref={section} className={styles.section} aria-labelledby={title && id}>
      {title && (
        <h2 id={id} className={classNames(styles.title, text.footnote)}>
          {l10n(title)}
        </h2>
      )}
      <SettingsCard>{children}</SettingsCard>
      {note && (
        <p id={noteId} className={classNames(styles.note, text.footnote)}>
          {l10n(note)}
        </p>
      )}
    </section>
  );
}
