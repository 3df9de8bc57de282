import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../../../base/classNames.ts";
import { reportError } from "../../../../base/reportError.ts";
import { shallowEqual, useSelector } from "../../../../base/useSelector.ts";
import { Button } from "../../../../components/controls/Button.tsx";
import { IconButton } from "../../../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../../../components/controls/ProgressRing.tsx";
import { discardAnswers } from "../../../../components/overlay/askToDiscard.ts";
import { ConfirmCard } from "../../../../components/overlay/confirmDialog.tsx";
import { Pressable } from "../../../../components/pressable/Pressable.tsx";
import { useIsInSight } from "../../../../components/useIsInSight.ts";
import { durationText } from "../../../../l10n/durationText.ts";
import { useL10n } from "../../../../l10n/useL10n.ts";
import { useBackHandler } from "../../../../navigation/usePage.ts";
import text from "../../../../theme/text.module.css";
import type { Camera } from "./Camera.ts";
import styles from "./CameraView.module.css";

interface CameraViewProps {
  camera: Camera;
  onClose: (file?: File) => void;
}

/** What the camera sees, and a button that keeps it. */
export function CameraView({ camera, onClose }: CameraViewProps) {
  const { l10n } = useL10n();
  const video = useRef<HTMLVideoElement>(null);
  const { kind } = camera;
  const { state, stream } = useSelector(camera, ({ state, stream }) => ({ state, stream }), shallowEqual);
  const isInSight = useIsInSight(video);
  useEffect(() => {
    if (isInSight) void camera.start();
    else camera.stop();
  }, [camera, isInSight]);
  useLayoutEffect(() => {
    // The last picture stays while the camera closes.
    if (stream || state === "failed") video.current!.srcObject = stream ?? null;
  }, [stream, state]);

  const isRecording = state === "recording";
  // The first picture may take a moment.
  const [shown, setShown] = useState<MediaStream>();
  const isReady = state === "ready" && shown === stream;
  const capture = async () => {
    if (isRecording) return camera.finish();
    onClose(await (kind === "photo" ? camera.takePhoto(video.current!) : camera.record()));
  };
  const [isAsking, setAsking] = useState(false);
  const leave = () => {
    if (isRecording) setAsking(!isAsking);
    else onClose();
  };
  useBackHandler(() => {
    leave();
    return true;
  });
  const label = isRecording
    ? "composerSend"
    : kind === "photo"
      ? "mediaSendTakePhoto"
      : "mediaSendRecordVideo";
  return (
    <div className={styles.page} data-theme="dark">
      <video
        ref={video}
        className={styles.picture}
        autoPlay
        muted
        playsInline
        onLoadedData={() => setShown(stream)}
      />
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
        <IconButton icon="close" label={l10n("commonClose")} target={44} onTap={leave} />
        {isRecording && <RecordingTime />}
        <IconButton
          icon="cameraSwitch"
          label={l10n("callSelectCamera")}
          target={44}
          disabled={state !== "ready"}
          onTap={() => camera.switchCamera().catch(reportError)}
        />
      </div>
      {isRecording && isAsking ? (
        // The camera goes on meanwhile, as everybody can see.
        <div role="alertdialog" className={styles.question} aria-label={l10n("composerDiscardRecording")}>
          <ConfirmCard
            title="composerDiscardRecording"
            {...discardAnswers}
            onAnswer={(isSure) => (isSure ? camera.discard() : setAsking(false))}
          />
        </div>
      ) : (
        <Pressable
          autoFocus
          className={classNames(
            styles.shutter,
            kind === "video" && styles.video,
            isRecording && styles.recording,
          )}
          label={l10n(label)}
          disabled={!isReady && !isRecording}
          onTap={() => void capture().catch(reportError)}
        />
      )}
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
