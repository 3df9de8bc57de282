import { useEffect, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { FrostedCard } from "../../components/frosted/FrostedCard.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../components/pressable/DesktopClickable.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import styles from "./AccountBackupView.module.css";
import { AccountBackupViewState } from "./AccountBackupViewState.ts";
import { BackupList } from "./BackupList.tsx";

/**
 * The saved sessions. From the login screen it only brings accounts back. Whoever came in with the decoy PIN
 * finds none, and can't take the account's own.
 */
export function AccountBackupView({ fromLogin = false }: { fromLogin?: boolean }) {
  const { l10n } = useL10n();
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
        <>
          <SettingsCard>
            <SettingsSwitchRow
              title="accountBackupEnabled"
              value={isEnabled}
              onChange={(enabled) => void view.setEnabled(enabled)}
            />
          </SettingsCard>
          <ActionTile
            icon="save"
            label="accountBackupCreate"
            isBusy={isWorking}
            isEnabled={isEnabled}
            onTap={() => void view.backUpNow()}
          />
          <ActionTile
            icon="copy"
            label="accountBackupCopyPyrogramSession"
            isBusy={isWorking}
            onTap={() => void view.copySession()}
          />
        </>
      )}
      <ActionTile
        icon="signIn"
        label="accountBackupLoadPyrogramSession"
        isBusy={isWorking}
        onTap={() => void view.importSession()}
      />
      <p className={classNames(styles.notice, text.footnote)}>{l10n("accountBackupNotice")}</p>
      <h2 className={classNames(styles.section, text.footnote)}>{l10n("accountBackupSessions")}</h2>
      {isLoading && backups.length === 0 && !isDecoy ? (
        <ProgressRing />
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

function ActionTile(props: {
  icon: AppIconName;
  label: string;
  isBusy: boolean;
  isEnabled?: boolean;
  onTap: () => void;
}) {
  const { icon, label, isBusy, isEnabled = true, onTap } = props;
  const { l10n } = useL10n();
  return (
    <FrostedCard>
      <DesktopClickable
        className={classNames(styles.tile, text.body)}
        disabled={isBusy || !isEnabled}
        onTap={onTap}
      >
        <AppIcon icon={icon} size={21} color="var(--brand)" />
        <span className={styles.tileLabel}>{l10n(label)}</span>
        {isBusy ? <ProgressRing size={16} /> : <AppIcon icon="chevronRight" size={17} />}
      </DesktopClickable>
    </FrostedCard>
  );
}
