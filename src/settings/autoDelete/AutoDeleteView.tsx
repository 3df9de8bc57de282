import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useAccount } from "../../models/useAccount.ts";
import { KeptSettings } from "../kept/KeptSettings.ts";
import { UnknownSettings } from "../kept/UnknownSettings.tsx";
import { useKeptSettings } from "../kept/useKeptSettings.ts";

const day = 86_400;

const times = [
  { id: 0, label: "chatInfoAutoDeleteOff" },
  { id: day, label: "autoDeleteAfterOneDay" },
  { id: 7 * day, label: "autoDeleteAfterOneWeek" },
  { id: 30 * day, label: "autoDeleteAfterOneMonth" },
];

/** After how long messages vanish from chats that are begun from now on. */
export function AutoDeleteView() {
  const { td } = useAccount();
  const { settings, shown } = useKeptSettings(
    () =>
      new KeptSettings<{ time: number }>(td, {
        load: async () => ({ time: (await td.query({ "@type": "getDefaultMessageAutoDeleteTime" })).time }),
        send: ({ time }) =>
          td.query({
            "@type": "setDefaultMessageAutoDeleteTime",
            message_auto_delete_time: { "@type": "messageAutoDeleteTime", time },
          }),
      }),
  );
  return (
    <SettingsPage title="chatInfoAutoDeleteMessages">
      {shown && (
        <SettingsSection note="autoDeleteDescription">
          <SettingsChoices
            label="chatInfoAutoDeleteMessages"
            options={times}
            chosen={shown.time}
            onChoose={(time) => settings.choose({ time })}
          />
        </SettingsSection>
      )}
      <UnknownSettings settings={[settings]} />
    </SettingsPage>
  );
}
