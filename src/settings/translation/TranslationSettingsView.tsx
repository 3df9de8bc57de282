import { Fragment } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import { NativeTranslationApi } from "./NativeTranslationApi.ts";
import { TranslationProvider } from "./TranslationProvider.ts";
import styles from "./TranslationSettingsView.module.css";
import { textReceiver } from "./textReceiver.ts";
import { translationLanguages } from "./translationLanguages.ts";

/** Whether messages can be translated, by whom and into what, and who gets to read them for that. */
export function TranslationSettingsView() {
  const { t } = useL10n();
  const { translation, platform } = useModels();
  const { value: native = [] } = useLoaded(() => NativeTranslationApi.availableProviders(platform.channels));
  const isOn = useSelector(translation, (model) => model.enabled);
  const provider = useSelector(translation, (model) => model.provider);
  const target = useSelector(translation, (model) => model.targetLanguageLabel);
  const receiver = textReceiver(translation, platform.settings);

  const chooseProvider = async () => {
    const offered = TranslationProvider.values.filter(
      (name) => (name !== "iosSystem" && name !== "androidMlKit") || native.includes(name),
    );
    const options = offered.map((id) => ({ id, label: TranslationProvider.labelKey(id) }));
    const chosen = await choose("translationSettingsService", "globe", options, provider);
    if (chosen) translation.provider = chosen;
  };
  const chooseTarget = async () => {
    const options = translationLanguages.map(({ code, labelKey }) => ({ id: code, label: labelKey }));
    const now = translation.targetLanguageCode;
    const chosen = await choose("translationSettingsTargetLanguage", "translate", options, now);
    if (chosen) translation.targetLanguageCode = chosen;
  };
  return (
    <SettingsPage title="messageActionTranslate">
      <SettingsCard>
        <SettingsSwitchRow
          title="translationSettingsTitle"
          leading={<Badge icon="translate" />}
          value={isOn}
          onChange={(value) => {
            translation.enabled = value;
          }}
        />
      </SettingsCard>
      <SettingsCard>
        <SettingsRow
          title="translationSettingsService"
          leading={<Badge icon="globe" />}
          value={TranslationProvider.labelKey(provider)}
          height={56}
          onTap={() => void chooseProvider()}
        />
        <InsetDivider inset={56} />
        <SettingsRow
          title="translationSettingsTargetLanguage"
          leading={<Badge icon="translate" />}
          value={target}
          height={56}
          onTap={() => void chooseTarget()}
        />
      </SettingsCard>
      <p className={classNames(text.footnote, styles.note)}>
        {receiver ? t("translationSentTo", { value1: receiver }) : t("translationStaysHere")}
      </p>
    </SettingsPage>
  );
}

function Badge({ icon }: { icon: AppIconName }) {
  return (
    <span className={styles.badge}>
      <AppIcon icon={icon} size={15} />
    </span>
  );
}

interface Option<T> {
  readonly id: T;
  /** Key or text. */
  readonly label: string;
}

function choose<T extends string>(
  titleKey: "translationSettingsService" | "translationSettingsTargetLanguage",
  icon: AppIconName,
  options: readonly Option<T>[],
  present: T,
): Promise<T | undefined> {
  return showAdaptiveSheet<T>(
    (close) => <Choices icon={icon} options={options} present={present} onChoose={close} />,
    { label: AppStrings.t(titleKey) },
  );
}

interface ChoicesProps<T> {
  icon: AppIconName;
  options: readonly Option<T>[];
  present: T;
  onChoose: (id: T) => void;
}

function Choices<T extends string>({ icon, options, present, onChoose }: ChoicesProps<T>) {
  return (
    <div className={styles.choices}>
      {options.map(({ id, label }, index) => (
        <Fragment key={id}>
          {index > 0 && <InsetDivider inset={56} />}
          <div className={styles.choice}>
            <SettingsRow
              title={label}
              leading={<Badge icon={icon} />}
              chevron={false}
              onTap={() => onChoose(id)}
            />
            {id === present && (
              <AppIcon className={styles.check} icon="check" size={18} color="var(--brand)" />
            )}
          </div>
        </Fragment>
      ))}
    </div>
  );
}
