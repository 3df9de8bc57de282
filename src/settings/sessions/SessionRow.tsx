import type { session } from "../../../protocol/generated/td.ts";
import { classNames } from "../../base/classNames.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { RowTexts } from "../../components/rows/RowTexts.tsx";
import { useFocusHeir } from "../../components/rows/useFocusHeir.ts";
import { dotted } from "../../l10n/dotted.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./SessionRow.module.css";
import { sessionTitle } from "./sessionTitle.ts";

interface SessionRowProps {
  session: session;
  /** Telegram is being asked to. */
  isEnding?: boolean;
  onEnd?: () => void;
}

/** One device; a tap ends its session, unless it is this one. */
export function SessionRow({ session, isEnding = false, onEnd }: SessionRowProps) {
  const { l10n } = useL10n();
  const row = useFocusHeir<HTMLDivElement>();
  const { device_model, platform, location } = session;
  const details = dotted(device_model, platform, location);
  const texts = <RowTexts title={sessionTitle(session)} subtitle={details} />;
  return (
    <div ref={row}>
      {onEnd ? (
        <Pressable
          className={styles.row}
          aria-busy={isEnding || undefined}
          onTap={isEnding ? undefined : onEnd}
        >
          {texts}
          {isEnding ? (
            <ProgressRing />
          ) : (
            <span className={classNames(styles.end, text.footnote)}>{l10n("privacyTerminateSession")}</span>
          )}
        </Pressable>
      ) : (
        <div className={styles.row}>{texts}</div>
      )}
    </div>
  );
}
