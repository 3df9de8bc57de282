/*
 * Shows the about page: logo, wordmark, version and disclaimer, then two cards of rows that lead
 * to links, legal texts, the store review and the support address. The page builds its rows from
 * the platform's settings on every render, and a setting left empty turns its row into false.
 * RowsCard drops those entries, draws the rest with dividers between them, and disappears when
 * nothing remains. A tap runs the row's own open function, so the card needs to know nothing about
 * where a row leads.
 */
import { Fragment } from "react";
import { classNames } from "../../base/classNames.ts";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { ZelkLogo } from "../../components/icons/ZelkLogo.tsx";
import { ZelkWordmark } from "../../components/icons/ZelkWordmark.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { AppVersion } from "../../platform/AppVersion.ts";
import { telegramLink } from "../../tdlib/telegramLink.ts";
import text from "../../theme/text.module.css";
import styles from "./AboutView.module.css";

/**
 * The title is also the React key within a card, so two rows of one card must not share it.
 */
interface AboutRow {
  readonly title: string;
  readonly icon: AppIconName;
  readonly value?: string;
  readonly open: () => void;
}

/** Which program this is, whose, and under which terms. */
export function AboutView() {
  const { l10n, t } = useL10n();
  const { links, platform, reviewPrompt } = useModels();
  const navigator = useNavigator();
  const { productDomain, productChannel, sourceUrl, storeUrl, supportEmail } = platform.settings;
  // The text beside the title is the address without its http or https prefix, while the tap still
  // opens the full address. The website row therefore displays just productDomain.
  const link = (title: string, icon: AppIconName, address: string): AboutRow => ({
    title,
    icon,
    value: address.replace(/^https?:\/\//, ""),
    open: () => void links.open(navigator, address),
  });
  // Typing the document by the input of the legalDocument page makes a misspelled document name a
  // compile error. These rows show no value.
  const legal = (
    title: string,
    icon: AppIconName,
    document: Pages["legalDocument"]["input"]["document"],
  ): AboutRow => ({ title, icon, open: () => void navigator.push("legalDocument", { document }) });
  const products: readonly (AboutRow | false)[] = [
    productDomain !== "" && link("aboutWebsite", "globe", `https://${productDomain}`),
    productChannel !== "" && link("aboutTelegramChannel", "sendTilted", telegramLink(productChannel)),
    sourceUrl !== "" && link("GitHub", "code", sourceUrl),
  ];
  // The three legal rows depend on no setting, so this card has rows even when storeUrl and
  // supportEmail are both empty.
  const others: readonly (AboutRow | false)[] = [
    storeUrl !== "" && {
      title: "rateAppTitle",
      icon: "star",
      open: () => void reviewPrompt.openFromSettings(platform),
    },
    legal("aboutPrivacyPolicy", "shieldCheck", "privacy"),
    legal("aboutTermsOfService", "fileText", "terms"),
    legal("aboutOpenSourceLicenses", "book", "licenses"),
    supportEmail !== "" && {
      title: "aboutContact",
      icon: "atSign",
      value: supportEmail,
      // A tap handler awaits nothing, so a rejected call has to be caught here to be shown to the
      // user.
      open: () => void platform.openExternal(`mailto:${supportEmail}`).catch(showFailure),
    },
  ];
  return (
    <SettingsPage title="aboutTitle">
      <div className={styles.program}>
        <ZelkLogo />
        <ZelkWordmark size={22} />
        <span className={text.footnote}>{t("aboutVersion", { value1: AppVersion.current.display })}</span>
        <p className={classNames(styles.disclaimer, text.footnote)}>{l10n("aboutUnofficialDisclaimer")}</p>
      </div>
      <RowsCard rows={products} />
      <RowsCard rows={others} />
    </SettingsPage>
  );
}

function RowsCard({ rows }: { rows: readonly (AboutRow | false)[] }) {
  // Filtering comes before the rows are numbered: if the first entry is false, the second becomes
  // index 0 and gets no divider above it. Three remaining rows have two dividers.
  const present = rows.filter((row) => row !== false);
  if (present.length === 0) return null;
  return (
    <SettingsCard>
      {present.map(({ title, icon, value, open }, index) => (
        <Fragment key={title}>
          {index > 0 && <InsetDivider inset={glyphInset} />}
          <SettingsRow title={title} value={value} leading={<RowGlyph icon={icon} />} onTap={open} />
        </Fragment>
      ))}
    </SettingsCard>
  );
}
