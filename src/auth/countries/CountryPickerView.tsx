import { useMemo, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { TextField } from "../../components/controls/TextField.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import styles from "./CountryPickerView.module.css";
import { searchCountries } from "./searchCountries.ts";

/** Lets the user pick a country for its calling code; the page's result is the `Country`. */
export function CountryPickerView() {
  const { l10n, localizations } = useL10n();
  const close = useClosePage();
  const [query, setQuery] = useState("");
  const countries = useMemo(() => searchCountries(query), [query, localizations]);
  return (
    <div className={page.page}>
      <FrostedBar className={styles.header}>
        <Pressable className={classNames(styles.cancel, text.bodyLarge)} onTap={() => close()}>
          {l10n("countryPickerCancel")}
        </Pressable>
        <h1 className={classNames(styles.title, text.title)}>{l10n("countryPickerSelectCountryOrRegion")}</h1>
      </FrostedBar>
      <div className={styles.search}>
        <AppIcon icon="search" size={18} />
        <TextField autoFocus placeholder="countryPickerSearchPlaceholder" value={query} onChange={setQuery} />
        {query !== "" && (
          <Pressable className={styles.clear} label={l10n("musicPlayerClear")} onTap={() => setQuery("")}>
            <AppIcon icon="closeCircleSolid" size={18} />
          </Pressable>
        )}
      </div>
      <ul className={styles.list} aria-label={l10n("countryPickerSelectCountryOrRegion")}>
        {countries.map((country) => (
          <li key={country.isoCode}>
            <Pressable className={styles.row} onTap={() => close(country)}>
              <span className={styles.flag} aria-hidden>
                {country.flag}
              </span>
              <span className={classNames(styles.name, text.oneLine, text.title)}>
                {l10n(country.nameKey)}
              </span>
              <span className={classNames(styles.code, text.bodyLarge)}>+{country.dialCode}</span>
            </Pressable>
          </li>
        ))}
      </ul>
    </div>
  );
}
