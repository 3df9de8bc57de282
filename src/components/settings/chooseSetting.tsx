import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { showAdaptiveSheet } from "../overlay/showAdaptiveSheet.tsx";
import styles from "./chooseSetting.module.css";
import { type SettingsChoice, SettingsChoices } from "./SettingsChoices.tsx";

/** Offers the values of a setting in a sheet; undefined when the user leaves it as it is. */
export function chooseSetting<T extends string | number>(
  title: AnyKey,
  options: readonly SettingsChoice<T>[],
  chosen: T | undefined,
): Promise<T | undefined> {
  return showAdaptiveSheet<T>(
    (close) => (
      <div className={styles.choices}>
        <SettingsChoices
          label={title}
          options={options}
          chosen={chosen}
          onChoose={close}
          inset={options.some(({ leading }) => leading) ? 56 : 16}
          endsByChoosing
        />
      </div>
    ),
    { label: AppStrings.t(title) },
  );
}
