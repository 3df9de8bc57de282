import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../../../base/classNames.ts";
import { reportError } from "../../../../base/reportError.ts";
import { shallowEqual, useSelector } from "../../../../base/useSelector.ts";
import { Button } from "../../../../components/controls/Button.tsx";
import { IconButton } from "../../../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../../../components/controls/ProgressRing.tsx";
import { Pressable } from "../../../../components/pressable/Pressable.tsx";
import { useIsWatched } from "../../../../components/useIsWatched.ts";
import { durationText } from "../../../../l10n/durationText.ts";
import { useL10n } from "../../../../l10n/useL10n.ts";
import text from "../../../../theme/text.module.css";
import { Camera, type CaptureKind } from "./Camera.ts";
import styles from "./CameraView.module.css";

interface CameraViewProps {
  kind: CaptureKind;
  onClose: (file?: File) => void;
}

/** What the camera sees, and a button that keeps it. */
export function CameraView({ kind, onClose }: CameraViewProps) {
  const { l10n } = useL10n();
  const video = useRef<HTMLVideoElement>(null);
  const [camera] = useState(() => new Camera(kind));
  const { state, stream } = useSelector(camera, ({ state, stream }) => ({ state, stream }), shallowEqual);
  const isWatched = useIsWatched(video);
  useEffect(() => {
    if (isWatched) void camera.start();
    else camera.stop();
  }, [camera, isWatched]);
  useEffect(() => () => camera.dispose(), [camera]);
  useLayoutEffect(() => {
    // The last picture stays while the camera closes.
    if (stream || state === "failed") video.current!.srcObject = stream ?? null;
  }, [stream, state]);

  const isRecording = state === "recording";
  const capture = async () => {
    if (isRecording) return camera.finish();
    // The first picture may take a moment.
    if (!video.current?.videoWidth) return;
    const file = await (kind === "photo" ? camera.takePhoto(video.current) : camera.record());
    if (file) onClose(file);
  };
  const label = isRecording
    ? "composerSend"
    : kind === "photo"
      ? "mediaSendTakePhoto"
      : "mediaSendRecordVideo";
  return (
    <div className={styles.page}>
      <video ref={video} className={styles.picture} autoPlay muted playsInline />
      {state === "starting" && <ProgressRing size={30} stroke={2.8} color="#fff" />}
      {state === "failed" && (
        <div role="alert" className={classNames(styles.failure, text.body)}>
          {l10n("privacyLoginQrNoCamera")}
          <Button kind="primary" onTap={() => void camera.start()}>
            {l10n("commonTryAgain")}
          </Button>
        </div>
      )}
      <div className={styles.top}>
        <IconButton icon="close" label={l10n("commonClose")} target={44} onTap={() => onClose()} />
        {isRecording && <RecordingTime />}
        <IconButton
          icon="cameraSwitch"
          label={l10n("callSelectCamera")}
          target={44}
          disabled={state !== "ready"}
          onTap={() => camera.switchCamera().catch(reportError)}
        />
      </div>
      <Pressable
        autoFocus
        className={classNames(
          styles.shutter,
          kind === "video" && styles.video,
          isRecording && styles.recording,
        )}
        label={l10n(label)}
        disabled={state !== "ready" && !isRecording}
        onTap={() => void capture().catch(reportError)}
      />
    </div>
  );
}

function RecordingTime() {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const start = performance.now();
    const timer = setInterval(() => setSeconds(Math.floor((performance.now() - start) / 1000)), 250);
    return () => clearInterval(timer);
  }, []);
  return <span className={classNames(styles.time, text.callout)}>{durationText(seconds)}</span>;
}
