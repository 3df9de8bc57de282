import { chooseSetting } from "../../components/settings/chooseSetting.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { useAccount } from "../../models/useAccount.ts";
import { inactivitySettings } from "./inactivitySettings.ts";
import { inactivityText } from "./inactivityText.ts";

const choices = [7, 30, 90, 180, 365];

/** After how long without use a session ends by itself. */
export function InactivityRow() {
  const { settings, shown } = useKeptSettings(inactivitySettings(useAccount().td));
  if (!shown) return null;
  const { days } = shown;
  const choose = async () => {
    const options = choices.map((id) => ({ id, label: inactivityText(id) }));
    const present = options.find(({ label }) => label === inactivityText(days))?.id;
    const chosen = await chooseSetting("privacyInactiveSessions", options, present);
    if (chosen && chosen !== present) settings.choose({ days: chosen });
  };
  return (
    <SettingsCard>
      <SettingsRow title="privacyInactiveSessions" value={inactivityText(days)} onTap={() => void choose()} />
    </SettingsCard>
  );
}
