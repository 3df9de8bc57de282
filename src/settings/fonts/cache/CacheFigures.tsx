/*
 * Shows named figures as a description list, in the order in which the caller wrote them. The
 * names are keys of texts and are looked up here, while the values come as finished text, already
 * formatted.
 */
import { classNames } from "../../../base/classNames.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import styles from "./CacheFigures.module.css";

/** What the cache holds, by the names of the figures. */
export function CacheFigures({ figures }: { figures: Partial<Record<TextKey, string>> }) {
  const { l10n } = useL10n();
  return (
    <dl className={classNames(styles.figures, text.body)}>
      {Object.entries(figures).map(([name, value]) => (
        <div key={name} className={styles.figure}>
          <dt>{l10n(name)}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
