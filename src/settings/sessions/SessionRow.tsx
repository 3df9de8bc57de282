import type { session } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { RowTexts } from "../../components/rows/RowTexts.tsx";
import { useFocusHeir } from "../../components/rows/useFocusHeir.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./SessionRow.module.css";
import { sessionTitle } from "./sessionTitle.ts";

/** One device; a tap ends its session, unless it is this one. */
export function SessionRow({ session, onEnd }: { session: session; onEnd?: () => void }) {
  const { l10n } = useL10n();
  const row = useFocusHeir<HTMLDivElement>();
  const { device_model, platform, location } = session;
  const details = [device_model, platform, location].filter(Boolean).join(" · ");
  const texts = <RowTexts title={sessionTitle(session)} subtitle={details} />;
  return (
    <div ref={row}>
      {onEnd ? (
        <Pressable className={styles.row} onTap={onEnd}>
          {texts}
          <span className={classNames(styles.end, text.footnote)}>{l10n("privacyTerminateSession")}</span>
        </Pressable>
      ) : (
        <div className={styles.row}>{texts}</div>
      )}
    </div>
  );
}
