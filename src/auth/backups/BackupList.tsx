import { Fragment } from "react";
import { classNames } from "../../base/classNames.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { formatDate } from "../../l10n/formats.ts";
import { sizeText } from "../../l10n/sizeText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { type AccountSessionBackup, backupDisplayName, backupSizeBytes } from "../AccountSessionBackup.ts";
import styles from "./BackupList.module.css";

interface BackupListProps {
  backups: readonly AccountSessionBackup[];
  isBusy: boolean;
  onRestore: (backup: AccountSessionBackup) => void;
  onDelete: (backup: AccountSessionBackup) => void;
}

export function BackupList({ backups, ...rest }: BackupListProps) {
  const { l10n } = useL10n();
  return (
    <SettingsSection title="accountBackupSessions">
      {backups.length === 0 && (
        <p className={classNames(styles.empty, text.body)}>{l10n("accountBackupEmpty")}</p>
      )}
      {backups.map((backup, index) => (
        <Fragment key={backup.accountId}>
          {index > 0 && <InsetDivider inset={56} />}
          <BackupRow backup={backup} {...rest} />
        </Fragment>
      ))}
    </SettingsSection>
  );
}

function BackupRow(props: Omit<BackupListProps, "backups"> & { backup: AccountSessionBackup }) {
  const { backup, isBusy, onRestore, onDelete } = props;
  const { l10n, t } = useL10n();
  const time = formatDate(backup.createdAt, { dateStyle: "medium", timeStyle: "short", hourCycle: "h23" });
  return (
    <div className={styles.row} data-tall={backup.userId !== null || undefined}>
      <AppIcon icon="personCircle" size={28} color="var(--brand)" />
      <div className={classNames(text.lines, styles.texts)}>
        <span dir="auto" className={classNames(text.oneLine, text.bodyLarge)}>
          {backupDisplayName(backup)}
        </span>
        {backup.userId !== null && (
          <span className={classNames(styles.detail, text.footnote)}>
            {t("accountBackupUserId", { value1: backup.userId })}
          </span>
        )}
        <span className={classNames(styles.detail, text.footnote)}>
          {time} · {sizeText(backupSizeBytes(backup))}
        </span>
      </div>
      <IconButton
        icon="clockHistory"
        label={l10n("accountBackupRestore")}
        target={44}
        color="var(--brand)"
        disabled={isBusy}
        onTap={() => onRestore(backup)}
      />
      <IconButton
        icon="trash"
        label={l10n("chatDelete")}
        target={44}
        color="#ff3b30"
        disabled={isBusy}
        onTap={() => onDelete(backup)}
      />
    </div>
  );
}
