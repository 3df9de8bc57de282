import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import type { Overlay } from "../../components/overlay/Overlay.ts";
import { showActionSheet } from "../../components/overlay/showActionSheet.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../components/pressable/useNoticed.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallScreen.module.css";

const cameras = [
  { value: { isFront: true }, label: "callFrontCamera" },
  { value: { isFront: false }, label: "callRearCamera" },
];

/** What can be done with the call as it stands. */
export function CallControls({ overlay }: { overlay: Overlay }) {
  const { calls } = useModels();
  const { call, muted, speakerOn, videoEnabled } = useSelector(
    calls,
    ({ call }) => ({ call: call!, ...call! }),
    shallowEqual,
  );
  const toggleCamera = async () => {
    if (videoEnabled) return calls.disableVideo();
    const chosen = await showActionSheet(cameras, "callSelectCamera", overlay);
    if (chosen && calls.call === call) calls.enableVideo(chosen.isFront);
  };
  const end = () => calls.end();
  const isNoticed = useNoticed(call);

  if (call.phase === "ending")
    return (
      <div className={styles.answers}>
        <CallButton icon="close" label="callClose" onTap={end} />
      </div>
    );
  if (call.phase === "ringingIncoming")
    return (
      <div className={styles.answers} inert={!isNoticed}>
        <CallButton icon="phoneHangUpSolid" label="callDecline" className={styles.red} onTap={end} />
        <CallButton
          icon={call.isVideo ? "videoSolid" : "phoneSolid"}
          label="callAccept"
          className={styles.green}
          onTap={() => void calls.accept()}
        />
      </div>
    );
  return (
    <div className={styles.controls}>
      <div className={styles.toggles}>
        <CallButton
          icon={muted ? "microphoneOffSolid" : "microphoneSolid"}
          label="callMute"
          isOn={muted}
          onTap={() => calls.toggleMute()}
        />
        {call.isVideo && (
          <CallButton
            icon="videoSolid"
            label="callCamera"
            isOn={videoEnabled}
            onTap={() => void toggleCamera()}
          />
        )}
        <CallButton
          icon="speakerSolid"
          label="callSpeakerphone"
          isOn={speakerOn}
          onTap={() => calls.toggleSpeaker()}
        />
      </div>
      <CallButton icon="phoneHangUpSolid" label="callHangUp" className={styles.red} onTap={end} />
    </div>
  );
}

interface CallButtonProps {
  icon: AppIconName;
  label: TextKey;
  /** Only for what can be on or off. */
  isOn?: boolean;
  className?: string;
  onTap: () => void;
}

function CallButton({ icon, label, isOn, className, onTap }: CallButtonProps) {
  const { l10n } = useL10n();
  return (
    <Pressable className={styles.button} aria-pressed={isOn} data-deed={label} onTap={onTap}>
      <span className={className}>
        <AppIcon icon={icon} />
      </span>
      {l10n(label)}
    </Pressable>
  );
}
