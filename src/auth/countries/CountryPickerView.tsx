import { useMemo, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { TextField } from "../../components/controls/TextField.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useClosePage, usePageTitleId } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import styles from "./CountryPickerView.module.css";
import { searchCountries } from "./searchCountries.ts";

const rowHeight = 48;

/** Lets the user pick a country for its calling code; the page's result is the `Country`. */
export function CountryPickerView() {
  const { l10n, localizations } = useL10n();
  const close = useClosePage();
  const [query, setQuery] = useState("");
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const keys = useRef<RowKeys>(null);
  const countries = useMemo(() => searchCountries(query), [query, localizations]);
  const search = (next: string) => {
    keys.current!.reset();
    scroller!.scrollTo(0, 0);
    setQuery(next);
  };
  return (
    <div className={page.page}>
      <FrostedBar className={styles.header}>
        <Pressable className={classNames(styles.cancel, text.bodyLarge)} onTap={() => close()}>
          {l10n("countryPickerCancel")}
        </Pressable>
        <h1 id={usePageTitleId()} className={classNames(styles.title, text.title)}>
          {l10n("countryPickerSelectCountryOrRegion")}
        </h1>
      </FrostedBar>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field in it */}
      <div className={styles.search} onKeyDown={(event) => keys.current!.onKeyDown(event)}>
        <AppIcon icon="search" size={18} />
        <TextField autoFocus placeholder="countryPickerSearchPlaceholder" value={query} onChange={search} />
        {query !== "" && (
          <Pressable className={styles.clear} label={l10n("musicPlayerClear")} onTap={() => search("")}>
            <AppIcon icon="closeCircleSolid" size={18} />
          </Pressable>
        )}
      </div>
      <div ref={setScroller} className={styles.list}>
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={countries.length}
          rowHeight={rowHeight}
          label={l10n("countryPickerSelectCountryOrRegion")}
          keyAt={(index) => countries[index]!.isoCode}
          onOpen={(index) => close(countries[index])}
        >
          {(index) => {
            const { flag, nameKey, dialCode } = countries[index]!;
            return (
              <TapTarget className={styles.row} onTap={() => close(countries[index])}>
                <span className={styles.flag} aria-hidden>
                  {flag}
                </span>
                <span className={classNames(styles.name, text.oneLine, text.title)}>{l10n(nameKey)}</span>
                <span className={classNames(styles.code, text.bodyLarge)}>+{dialCode}</span>
              </TapTarget>
            );
          }}
        </VirtualRows>
      </div>
    </div>
  );
}
