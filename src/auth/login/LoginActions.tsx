import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { listed } from "../../l10n/listed.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import styles from "./LoginActions.module.css";
import type { LoginViewState } from "./LoginViewState.ts";

/** The other ways in: a QR code, a saved account, a proxy. */
export function LoginActions({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  const { auth, proxies } = useModels();
  const isBusy = useSelector(auth, (model) => model.busy);
  const { isPhoneEntryShown, backups } = useSelector(
    login,
    (state) => ({
      isPhoneEntryShown: state.isPhoneEntryShown,
      backups: state.restorableBackupCount,
    }),
    shallowEqual,
  );
  const hasProxy = useSelector(proxies, ({ chosen }) => chosen !== null);
  const button = { size: 25, target: 45 };
  return (
    <div className={styles.row}>
      {isPhoneEntryShown && (
        <>
          <IconButton
            {...button}
            icon="qrCode"
            label={l10n("loginWithQrCode")}
            disabled={isBusy}
            onTap={() => login.requestQrLogin()}
          />
          <span className={styles.badged}>
            <IconButton
              {...button}
              icon="clockHistory"
              label={listed(l10n("accountBackupRestoreAccount"), backups > 0 && `${backups}`)}
              disabled={isBusy}
              onTap={() => void login.openAccountRestore()}
            />
            {backups > 0 && (
              <span className={classNames(styles.badge, text.tiny)}>{backups > 99 ? "99+" : backups}</span>
            )}
          </span>
        </>
      )}
      <span className={styles.badged}>
        <IconButton
          {...button}
          icon="proxy"
          label={listed(l10n("proxyTitle"), hasProxy && l10n("proxyOn"))}
          color={hasProxy ? "var(--brand)" : undefined}
          onTap={() => void login.openProxySetup()}
          onLongPress={() => void (hasProxy && proxies.use(null).catch(showFailure))}
        />
        {hasProxy && <span className={styles.dot} />}
      </span>
    </div>
  );
}
