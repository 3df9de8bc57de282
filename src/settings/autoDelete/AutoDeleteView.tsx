/*
 * Lets the user pick the default after which new chats delete their messages. The account's
 * settings object supplies the value to show and takes the choice, which goes on to TDLib from
 * there; the view keeps no copy.
 */
import { SettingsChoices } from "../../components/settings/SettingsChoices.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { UnknownSettings } from "../../components/settings/UnknownSettings.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { useAccount } from "../../models/useAccount.ts";
import { autoDeleteSettings } from "./autoDeleteSettings.ts";

/**
 * In seconds, the unit in which TDLib is told the time, so the week below is 7 * 86,400 = 604,800.
 */
const day = 86_400;

/**
 * An id is the very number that is sent, with 0 for off.
 */
const times = [
  { id: 0, label: "chatInfoAutoDeleteOff" },
  { id: day, label: "autoDeleteAfterOneDay" },
  { id: 7 * day, label: "autoDeleteAfterOneWeek" },
  { id: 30 * day, label: "autoDeleteAfterOneMonth" },
];

/** After how long messages vanish from chats that are begun from now on. */
export function AutoDeleteView() {
  const { td } = useAccount();
  // The check below is on the object and not on its time, so that a time of 0 still shows the
  // choices.
  const { settings, shown } = useKeptSettings(autoDeleteSettings(td));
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
