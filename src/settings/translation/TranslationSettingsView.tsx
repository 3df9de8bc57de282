/*
 * Shows the translation settings and writes what the user picks straight to the shared controller,
 * whose setters save it and notify. The rows are drawn from values selected out of that
 * controller, so a choice comes back to the page through the model and not through state of its
 * own. The rows for service and language open a list and wait for its answer. The note of their
 * section names who receives the texts, or says that they stay here.
 */
import { useLoaded } from "../../base/useLoaded.ts";
import { useSelector } from "../../base/useSelector.ts";
import { chooseSetting } from "../../components/settings/chooseSetting.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsBadge } from "../../components/settings/SettingsBadge.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useModels } from "../../models/useModels.ts";
import { NativeTranslationApi } from "./NativeTranslationApi.ts";
import { ServiceAccess } from "./ServiceAccess.tsx";
import { automatic } from "./TranslationController.ts";
import { TranslationProvider } from "./TranslationProvider.ts";
import { textReceiver } from "./textReceiver.ts";
import { translationLanguages } from "./translationLanguages.ts";

/** Whether messages can be translated, by whom and into what, and who gets to read them for that. */
export function TranslationSettingsView() {
  const { t } = useL10n();
  const texts = useTelegramText();
  const { translation, platform } = useModels();
  // Empty until the platform has answered, so the on-device services are missing from the list at
  // first rather than offered in vain.
  const { value: native = [] } = useLoaded(() => NativeTranslationApi.availableProviders(platform.channels));
  const isOn = useSelector(translation, (model) => model.enabled);
  const provider = useSelector(translation, (model) => model.provider);
  const target = useSelector(translation, (model) => model.targetLanguageLabel);
  // Undefined for the on-device services, which picks the note that the texts stay here.
  const receiver = useSelector(translation, (model) => textReceiver(model, platform.settings));

  const chooseProvider = async () => {
    // Only the two on-device services depend on the machine. When native holds just "iosSystem",
    // androidMlKit drops out and the other five stay.
    const offered = TranslationProvider.values.filter(
      (name) => (name !== "iosSystem" && name !== "androidMlKit") || native.includes(name),
    );
    const options = offered.map((id) => ({
      id,
      label: TranslationProvider.labelKey(id),
      leading: <SettingsBadge icon="globe" />,
    }));
    const chosen = await chooseSetting("translationSettingsService", options, provider);
    if (chosen) translation.provider = chosen;
  };
  const chooseTarget = async () => {
    const languages = translationLanguages.map(({ code, labelKey }) => ({ id: code, label: labelKey }));
    // Automatic isn't one of the translation languages, so it is put in front of them by hand; its
    // id is the very text that the controller stores.
    const options = [{ id: automatic, label: "translationProgramLanguage" }, ...languages].map((option) => ({
      ...option,
      leading: <SettingsBadge icon="translate" />,
    }));
    // The current entry is chosenTarget and not targetLanguageCode: the latter turns "auto" into,
    // say, "en", and English would be passed as the choice in place of the automatic entry.
    const chosen = await chooseSetting(
      "translationSettingsTargetLanguage",
      options,
      translation.chosenTarget,
    );
    if (chosen) translation.targetLanguageCode = chosen;
  };
  return (
    <SettingsPage title={texts("messageActionTranslate")}>
      <SettingsCard>
        <SettingsSwitchRow
          title="translationSettingsTitle"
          leading={<SettingsBadge icon="translate" />}
          value={isOn}
          onChange={(value) => {
            translation.enabled = value;
          }}
        />
      </SettingsCard>
      <SettingsSection
        note={receiver ? t("translationSentTo", { value1: receiver }) : t("translationStaysHere")}
      >
        <SettingsRow
          title="translationSettingsService"
          leading={<SettingsBadge icon="globe" />}
          value={TranslationProvider.labelKey(provider)}
          onTap={() => void chooseProvider()}
        />
        <InsetDivider inset={56} />
        <SettingsRow
          title="translationSettingsTargetLanguage"
          leading={<SettingsBadge icon="translate" />}
          value={target}
          onTap={() => void chooseTarget()}
        />
      </SettingsSection>
      <ServiceAccess />
    </SettingsPage>
  );
}
