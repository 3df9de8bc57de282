import { useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { glyphInset, RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { AccountBackupViewState } from "./AccountBackupViewState.ts";
import { BackupList } from "./BackupList.tsx";

/**
 * The saved sessions. From the login screen it only brings accounts back. Whoever came in with the decoy PIN
 * finds none, and can't take the account's own.
 */
export function AccountBackupView({ fromLogin = false }: { fromLogin?: boolean }) {
  const models = useModels();
  const close = useClosePage();
  const isDecoy = useIsDecoy();
  const [view] = useState(() => new AccountBackupViewState(models, fromLogin, close));
  useEffect(() => {
    void view.load();
    return () => view.dispose();
  }, [view]);
  const { isLoading, isBusy, isWorking, isEnabled, backups } = useSelector(
    view,
    ({ isLoading, isBusy, isAsking, isEnabled, backups }) => ({
      isLoading,
      isBusy,
      isWorking: isBusy && !isAsking,
      isEnabled,
      backups,
    }),
    shallowEqual,
  );
  return (
    <SettingsPage title="accountBackupTitle">
      {!fromLogin && !isDecoy && (
        <SettingsCard>
          <SettingsSwitchRow
            title="accountBackupEnabled"
            value={isEnabled}
            onChange={(enabled) => void view.setEnabled(enabled)}
          />
        </SettingsCard>
      )}
      <SettingsSection note="accountBackupNotice">
        {!fromLogin && !isDecoy && (
          <>
            <SettingsRow
              title="accountBackupCreate"
              leading={<RowGlyph icon="save" />}
              isBusy={isWorking}
              disabled={!isEnabled}
              onTap={() => void view.backUpNow()}
            />
            <InsetDivider inset={glyphInset} />
            <SettingsRow
              title="accountBackupCopyPyrogramSession"
              leading={<RowGlyph icon="copy" />}
              isBusy={isWorking}
              onTap={() => void view.copySession()}
            />
            <InsetDivider inset={glyphInset} />
          </>
        )}
        <SettingsRow
          title="accountBackupLoadPyrogramSession"
          leading={<RowGlyph icon="signIn" />}
          isBusy={isWorking}
          onTap={() => void view.importSession()}
        />
      </SettingsSection>
      {isLoading && backups.length === 0 && !isDecoy ? (
        <ProgressRing size={24} />
      ) : (
        <BackupList
          backups={isDecoy ? [] : backups}
          isBusy={isBusy}
          onRestore={(backup) => void view.restore(backup)}
          onDelete={(backup) => void view.delete(backup)}
        />
      )}
    </SettingsPage>
  );
}
