import { useEffect, useRef, useState } from "react";
import { passedTime } from "../../base/passedTime.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { type SpokenLine, SpokenLines } from "../../components/labels/SpokenLines.tsx";
import { paddedDurationText } from "../../l10n/paddedDurationText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallScreen.module.css";

/** How the call stands, in words or as its running time. */
export function CallStatus() {
  const { calls } = useModels();
  const { l10n, t } = useL10n();
  const { phase, isVideo, startedAt } = useSelector(calls, ({ call }) => ({ ...call! }), shallowEqual);
  const isConnected = useSelector(calls.call!.engine, (engine) => engine.isConnected);
  const since = phase === "active" && isConnected ? startedAt : undefined;
  const words = () => {
    switch (phase) {
      case "requesting":
      case "ringingOutgoing":
        return l10n("callWaitingForInviteAccept");
      case "ringingIncoming":
        return t("callIncomingCallInvite", { value1: l10n(isVideo ? "callKindVideo" : "callKindVoice") });
      case "exchangingKeys":
      case "active":
        return l10n(since === undefined ? "callConnecting" : "callConnected");
      case "ending":
        return l10n("callEnded");
    }
  };
  const text = words();
  return (
    <>
      <p className={styles.status} role={since === undefined ? undefined : "timer"}>
        {since === undefined ? text : <RunningTime since={since} />}
      </p>
      <Changes text={text} />
    </>
  );
}

/** Says what becomes of the call. How it begins is said when the dialog opens. */
function Changes({ text }: { text: string }) {
  const known = useRef(text);
  const [lines, setLines] = useState<readonly SpokenLine[]>([]);
  useEffect(() => {
    if (text === known.current) return;
    known.current = text;
    setLines([{ id: performance.now(), text }]);
  }, [text]);
  return <SpokenLines lines={lines} />;
}

function RunningTime({ since }: { since: number }) {
  const [now, setNow] = useState(() => passedTime());
  useEffect(() => {
    const timer = setInterval(() => setNow(passedTime()), 1000);
    return () => clearInterval(timer);
  }, []);
  return paddedDurationText(Math.max(0, Math.floor((now - since) / 1000)));
}
