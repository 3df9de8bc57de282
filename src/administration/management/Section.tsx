import { Children, Fragment, type ReactNode, useId } from "react";
import { classNames } from "../../base/classNames.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./Section.module.css";

/** Rows of settings under a caption. */
export function Section({ title, children }: { title: TextKey; children: ReactNode }) {
  const { l10n } = useL10n();
  const id = useId();
  return (
    <section aria-labelledby={id}>
      <h2 id={id} className={classNames(text.footnote, styles.caption)}>
        {l10n(title)}
      </h2>
      <SettingsCard>
        {Children.toArray(children).map((row, index) => (
          <Fragment key={index}>
            {index > 0 && <InsetDivider />}
            {row}
          </Fragment>
        ))}
      </SettingsCard>
    </section>
  );
}
