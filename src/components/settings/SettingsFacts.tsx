import { Fragment } from "react";
import { classNames } from "../../base/classNames.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { InsetDivider } from "./InsetDivider.tsx";
import { SettingsCard } from "./SettingsCard.tsx";
import styles from "./SettingsFacts.module.css";

/** Texts that somebody wrote about themselves or a group, each with its name; what is empty is left out. */
export function SettingsFacts({ facts }: { facts: Partial<Record<TextKey, string>> }) {
  const { l10n } = useL10n();
  const told = Object.entries(facts).filter(([, value]) => value !== "");
  if (told.length === 0) return null;
  return (
    <SettingsCard>
      {told.map(([label, value], index) => (
        <Fragment key={label}>
          {index > 0 && <InsetDivider />}
          <div className={styles.fact}>
            <span className={text.body}>{l10n(label)}</span>
            <span dir="auto" className={classNames(styles.value, text.callout, text.toRead)}>
              {value}
            </span>
          </div>
        </Fragment>
      ))}
    </SettingsCard>
  );
}
