import { useCallback } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallScreen.module.css";

/** The picture of one side, while its camera is on. Its sound comes from the engine. */
export function CallVideoView({ side, className }: { side: "local" | "remote"; className?: string }) {
  const { engine } = useModels().calls.call!;
  const stream = useSelector(engine, ({ localVideo, remoteVideo }) =>
    side === "local" ? localVideo : remoteVideo,
  );
  const show = useCallback(
    (video: HTMLVideoElement | null) => {
      if (video) video.srcObject = stream;
    },
    [stream],
  );
  // One sees oneself as in a mirror, but what a rear camera sees as it is.
  const facing = side === "local" && stream?.getVideoTracks()[0]?.getSettings().facingMode;
  const isMirror = side === "local" && facing !== "environment";
  return (
    stream && (
      <video
        ref={show}
        className={classNames(className, isMirror && styles.mirror)}
        autoPlay
        muted
        playsInline
        disablePictureInPicture
      />
    )
  );
}
