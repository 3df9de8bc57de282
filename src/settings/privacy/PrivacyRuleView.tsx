/*
 * Lets the user choose who is covered by one privacy setting: everyone, contacts or nobody. The
 * page that opens it supplies the title and the setting's name, and the name picks the kept
 * settings to read and change. Choices appear only once a value is known.
 */
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { UnknownSettings } from "../../components/settings/UnknownSettings.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { PrivacyVisibilityOption } from "./PrivacyVisibilityOption.ts";
import { privacySettings } from "./privacySettings.ts";

export function PrivacyRuleView({ title, setting }: Pages["privacyRule"]["input"]) {
  const { td } = useAccount();
  const { settings, shown } = useKeptSettings(privacySettings(td, setting));
  // Only the visibility is passed on when something is chosen. The exceptions, such as single
  // users who are let in, stay in the kept settings and are sent along from there; the note
  // appears only if there are some.
  return (
    <SettingsPage title={title}>
      {shown && (
        <SettingsSection note={shown.exceptions.length > 0 ? "privacyExceptionsKept" : undefined}>
          <SettingsChoices
            label={title}
            options={PrivacyVisibilityOption.options}
            chosen={shown.visibility}
            onChoose={(visibility) => settings.choose({ visibility })}
          />
        </SettingsSection>
      )}
      <UnknownSettings settings={[settings]} />
    </SettingsPage>
  );
}
