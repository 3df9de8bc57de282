import { useSelector } from "../../base/useSelector.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useModels } from "../../models/useModels.ts";
import { askNewPin, askPin } from "./askPin.tsx";

/** The PIN of the program. Whoever came in with the decoy PIN finds no lock, and can't make one. */
export function AppLockView() {
  const { appLock: lock } = useModels();
  const isOn = useSelector(lock, ({ enabled, decoyMode }) => enabled && !decoyMode);
  const hasDecoy = useSelector(lock, ({ hasDecoyPin }) => hasDecoyPin);

  const setPin = async () => {
    const pin = await askNewPin();
    // It may have been locked meanwhile, and opened by somebody else.
    if (pin === undefined || lock.decoyMode) return;
    await lock.setPin(pin);
    showToast("appLockPinSet");
  };
  const turnOff = async () => {
    const message = "appLockTurnOffMessage";
    if (await confirmDialog({ title: "appLockTitle", message, destructive: true })) await lock.disable();
  };
  const setDecoy = async (isWanted: boolean) => {
    const pin = isWanted ? await askPin("appLockDecoyTitle", "appLockEnterPin") : null;
    if (pin === undefined || lock.decoyMode) return;
    if (!(await lock.setDecoyPin(pin))) showToast("appLockDecoyTooClose");
  };
  const run = (act: () => Promise<void>) => {
    if (!lock.decoyMode) act().catch(showFailure);
  };

  return (
    <SettingsPage title="appLockTitle">
      <SettingsSection>
        <SettingsSwitchRow
          title="appLockEnable"
          value={isOn}
          onChange={(value) => run(value ? setPin : turnOff)}
        />
        {isOn && (
          <>
            <InsetDivider />
            <SettingsRow title="appLockChangePin" onTap={() => run(setPin)} />
          </>
        )}
      </SettingsSection>
      {isOn && (
        <SettingsSection note="appLockDecoyHint">
          <SettingsSwitchRow
            title="appLockDecoyTitle"
            value={hasDecoy}
            onChange={(value) => run(() => setDecoy(value))}
          />
        </SettingsSection>
      )}
    </SettingsPage>
  );
}
