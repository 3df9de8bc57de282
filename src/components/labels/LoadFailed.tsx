/*
 * Shows a fixed message as an alert, with a button that passes the tap to onRetry. It keeps no
 * state, so the caller has to replace it while trying again.
 */
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { Button } from "../controls/Button.tsx";
import styles from "./LoadFailed.module.css";

/** In place of what couldn't be loaded, with another try. */
export function LoadFailed({ onRetry }: { onRetry: () => void }) {
  const { l10n } = useL10n();
  return (
    <div className={styles.notice} role="alert">
      <span className={text.body}>{l10n("loadFailed")}</span>
      <Button className={styles.retry} onTap={onRetry}>
        {l10n("proxyRescueRetry")}
      </Button>
    </div>
  );
}
