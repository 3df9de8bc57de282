import { Fragment } from "react";
import type { userFullInfo } from "../../protocol/generated/td.ts";
import { classNames } from "../base/classNames.ts";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import { bioOf } from "./bioOf.ts";
import { birthdayText } from "./birthdayText.ts";
import styles from "./FactsCard.module.css";

/** What the user tells everybody; what they don't is left out. */
export function FactsCard({ info }: { info: userFullInfo | undefined }) {
  const { l10n } = useL10n();
  const all = [
    ["profileDetailBio", bioOf(info)],
    ["profileDetailBirthday", birthdayText(info?.birthdate)],
    ["profileDetailLocation", info?.business_info?.location?.address ?? ""],
  ] as const;
  const facts = all.filter(([, value]) => value !== "");
  if (facts.length === 0) return null;
  return (
    <SettingsCard>
      {facts.map(([label, value], index) => (
        <Fragment key={label}>
          {index > 0 && <InsetDivider />}
          <div className={styles.fact}>
            <span className={text.body}>{l10n(label)}</span>
            <span dir="auto" className={classNames(styles.value, text.callout)}>
              {value}
            </span>
          </div>
        </Fragment>
      ))}
    </SettingsCard>
  );
}
