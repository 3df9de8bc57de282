import { classNames } from "../../base/classNames.ts";
import { useRunningWait } from "../../base/useRunningWait.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import styles from "./ErrorArea.module.css";
import type { LoginViewState } from "./LoginViewState.ts";

/** Why the last action failed, and what may help. */
export function ErrorArea({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  const { errorText, busy, lastErrorIsNetwork, lastErrorIsCredentials } = useSelector(
    useModels().auth,
    ({ errorText, busy, lastErrorIsNetwork, lastErrorIsCredentials }) => ({
      errorText,
      busy,
      lastErrorIsNetwork,
      lastErrorIsCredentials,
    }),
    shallowEqual,
  );
  useRunningWait(useModels().auth.waitLeft);
  return (
    <div role="alert" className={styles.area}>
      {errorText && <p className={classNames(styles.text, text.footnote)}>{errorText}</p>}
      {lastErrorIsNetwork && (
        <Button disabled={busy} className={styles.help} onTap={() => void login.openNetworkRescue()}>
          {l10n("proxyRescueTitle")}
        </Button>
      )}
      {lastErrorIsCredentials && (
        <Button disabled={busy} className={styles.help} onTap={() => void login.openApiSetup()}>
          {l10n("loginConfigureCustomApi")}
        </Button>
      )}
    </div>
  );
}
