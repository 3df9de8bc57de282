import { useEffect, useState } from "react";
import { passedTime } from "../../base/passedTime.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { paddedDurationText } from "../../l10n/paddedDurationText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallScreen.module.css";

/** How the call stands, in words or as its running time. */
export function CallStatus({ id }: { id: string }) {
  const { calls } = useModels();
  const { l10n, t } = useL10n();
  const { phase, isVideo, startedAt } = useSelector(calls, ({ call }) => ({ ...call! }), shallowEqual);
  const isConnected = useSelector(calls.engine, (engine) => engine.isConnected);
  const text = () => {
    switch (phase) {
      case "requesting":
      case "ringingOutgoing":
        return l10n("callWaitingForInviteAccept");
      case "ringingIncoming":
        return t("callIncomingCallInvite", { value1: l10n(isVideo ? "callKindVideo" : "callKindVoice") });
      case "exchangingKeys":
      case "active":
        return l10n("callConnecting");
      case "ending":
        return l10n("callEnded");
    }
  };
  return phase === "active" && isConnected && startedAt !== undefined ? (
    // Not read out each second.
    <p id={id} className={styles.status} role="timer">
      <RunningTime since={startedAt} />
    </p>
  ) : (
    <p id={id} className={styles.status} role="status">
      {text()}
    </p>
  );
}

function RunningTime({ since }: { since: number }) {
  const [now, setNow] = useState(() => passedTime());
  useEffect(() => {
    const timer = setInterval(() => setNow(passedTime()), 1000);
    return () => clearInterval(timer);
  }, []);
  return paddedDurationText(Math.max(0, Math.floor((now - since) / 1000)));
}
