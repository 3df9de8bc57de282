import { useSelector } from "../../base/useSelector.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import styles from "./LoadingNote.module.css";

/** Something is on its way from Telegram; or it can't come yet, since there is no connection. */
export function LoadingNote({ children }: { children?: string }) {
  const { l10n } = useL10n();
  const connectionKey = useSelector(useModels().connection, (connection) => connection.textKey);
  return (
    <div className={`${text.footnote} ${styles.note}`} role="status">
      {connectionKey !== "proxyRescueWaiting" && <ProgressRing size={24} />}
      {connectionKey ? l10n(connectionKey) : children}
    </div>
  );
}
