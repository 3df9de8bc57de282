import { useSelector } from "../base/useSelector.ts";
import { Button } from "../components/controls/Button.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import { SettingsRow } from "../components/settings/SettingsRow.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useNavigator } from "../navigation/NavigatorView.tsx";
import { useModels } from "./models.ts";

/** Stands in for the main view until it is there: the accounts, and what can be done with them. */
export function SignedInPage() {
  const { l10n } = useL10n();
  const { accounts, auth } = useModels();
  const navigator = useNavigator();
  const list = useSelector(accounts, (model) => model.accounts);
  const active = useSelector(accounts, (model) => model.activeSlot);
  return (
    <main style={{ display: "grid", gap: 12, maxWidth: 420, margin: "0 auto", padding: 24 }}>
      <SettingsCard>
        {list.map((account) => (
          <SettingsRow
            key={account.slot}
            title={account.name}
            value={account.slot === active ? "✓" : account.phone}
            chevron={false}
            onTap={() => accounts.switchTo(account.slot, auth)}
          />
        ))}
      </SettingsCard>
      <Button onTap={() => accounts.addAccount(auth)}>{l10n("profileAddAccount")}</Button>
      <Button onTap={() => void navigator.push("accountBackup", {})}>{l10n("accountBackupTitle")}</Button>
      <Button onTap={() => void navigator.push("apiCredentials", {})}>{l10n("apiCredentialsTitle")}</Button>
      <Button onTap={() => void navigator.push("qrLoginScanner", {})}>{l10n("privacyScanLoginQr")}</Button>
      <Button onTap={() => void accounts.removeAccount(active, auth)}>{l10n("profileRemoveAccount")}</Button>
      <Button kind="destructive" onTap={() => void accounts.logOutActive(auth)}>
        {l10n("profileLogOutAccount")}
      </Button>
    </main>
  );
}
