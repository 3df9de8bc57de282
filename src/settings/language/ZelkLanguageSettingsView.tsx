/*
 * Lets the user pick the program's language from the supported ones or leave it to the device.
 * Locales are turned into tags to serve as ids and back again on a choice; the mark is worked out
 * from the model's locale.
 */
import { useSelector } from "../../base/useSelector.ts";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { localeFromTag, localeToTag } from "../../l10n/Locale.ts";
import { appLocaleOptions } from "../../l10n/supportedLocales.ts";
import { useModels } from "../../models/useModels.ts";

/** Stands for the language of the device: no tag is like it. */
const ofDevice = "";

/**
 * Built once, as it depends on no state. The ids must come from the same function as the chosen
 * tag below, or no row would match it.
 */
const options = [
  { id: ofDevice, label: "appLocaleFollowSystem" },
  ...appLocaleOptions.map(({ locale, label }) => ({ id: localeToTag(locale), label })),
];

/** The languages in which the program can speak. */
export function ZelkLanguageSettingsView() {
  const { locale } = useModels();
  const chosen = useSelector(locale, (model) => (model.locale ? localeToTag(model.locale) : ofDevice));
  return (
    <SettingsPage title="languageZelkLanguage">
      <SettingsCard>
        <SettingsChoices
          label="languageZelkLanguage"
          options={options}
          chosen={chosen}
          onChoose={(tag) => {
            // Setting the model's locale is all that happens here: the selector above reads that
            // same field to place the mark.
            locale.locale = localeFromTag(tag);
          }}
        />
      </SettingsCard>
    </SettingsPage>
  );
}
