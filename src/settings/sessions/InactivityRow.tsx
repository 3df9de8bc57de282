import { useSelector } from "../../base/useSelector.ts";
import { chooseSetting } from "../../components/settings/chooseSetting.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import type { ActiveSessions } from "./ActiveSessions.ts";
import { inactivityText } from "./inactivityText.ts";

const choices = [7, 30, 90, 180, 365];

/** After how long without use a session ends by itself. */
export function InactivityRow({ inactivity }: Pick<ActiveSessions, "inactivity">) {
  const days = useSelector(inactivity, ({ shown }) => shown?.days);
  if (days === undefined) return null;
  const choose = async () => {
    const options = choices.map((id) => ({ id, label: inactivityText(id) }));
    const present = options.find(({ label }) => label === inactivityText(days))?.id;
    const chosen = await chooseSetting("privacyInactiveSessions", options, present);
    if (chosen && chosen !== present) inactivity.choose({ days: chosen });
  };
  return (
    <SettingsCard>
      <SettingsRow title="privacyInactiveSessions" value={inactivityText(days)} onTap={() => void choose()} />
    </SettingsCard>
  );
}
