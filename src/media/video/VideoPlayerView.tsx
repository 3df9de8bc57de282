import { type RefObject, useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { Button } from "../../components/controls/Button.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useDownloadProgress } from "../../components/pictures/useDownloadProgress.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { useVideoFile } from "./useVideoFile.ts";
import styles from "./VideoPlayerView.module.css";
import type { VideoDisplayMode, VideoSplitSession } from "./VideoSplitSession.ts";

interface VideoPlayerViewProps extends VideoSplitSession {
  presentation: "embedded" | "fullscreen" | "pictureInPicture";
  displayMode: VideoDisplayMode;
  onClose?: () => void;
  /** Without it the player offers no other place. */
  onDisplayMode?: (mode: VideoDisplayMode) => void;
}

const modes: readonly { mode: VideoDisplayMode; icon: AppIconName; label: string }[] = [
  { mode: "split", icon: "splitScreen", label: "videoPlayerSplitScreen" },
  { mode: "pictureInPicture", icon: "pictureInPicture", label: "videoPlayerPictureInPicture" },
  { mode: "fullscreen", icon: "fullscreen", label: "videoPlayerFullscreen" },
];

let playing: HTMLVideoElement | null = null;

/** Two videos are never heard at once. */
function playAlone(video: HTMLVideoElement): void {
  if (playing !== video) playing?.pause();
  playing = video;
}

/** Plays a chat's video once its file is here. */
export function VideoPlayerView(props: VideoPlayerViewProps) {
  const { video, thumbnail, presentation, displayMode, onClose, onDisplayMode, startMuted = false } = props;
  const { l10n } = useL10n();
  const { file, retry } = useVideoFile(video.id);
  const [isBroken, setBroken] = useState(false);
  const isSmall = presentation === "pictureInPicture";
  const player = useRef<HTMLVideoElement>(null);
  return (
    <section
      className={classNames(styles.player, isSmall && styles.small)}
      aria-label={l10n("sharedMediaVideos")}
    >
      {file.state === "here" && !isBroken ? (
        <video
          ref={player}
          className={styles.picture}
          src={file.address}
          controls={!isSmall}
          controlsList="nofullscreen noremoteplayback nodownload"
          disablePictureInPicture
          autoPlay
          playsInline
          muted={startMuted}
          onPlay={(event) => playAlone(event.currentTarget)}
          onError={() => setBroken(true)}
        />
      ) : (
        <>
          <TDImage image={thumbnail} fit="contain" className={styles.picture} />
          <div className={styles.state} role="status">
            {file.state === "loading" ? (
              <Download fileId={video.id} />
            ) : (
              <>
                <p className={text.footnote}>
                  {l10n(isBroken ? "videoPlayerCannotPlay" : "videoPlayerLoadFailed")}
                </p>
                {!isBroken && <Button onTap={retry}>{l10n("proxyRescueRetry")}</Button>}
              </>
            )}
          </div>
        </>
      )}
      <div className={styles.bar}>
        {onClose && (
          <IconButton icon="close" label={l10n("miniAppClose")} color="#fff" onTap={() => onClose()} />
        )}
        <span className={styles.gap} />
        {onDisplayMode &&
          modes
            .filter(({ mode }) => mode !== displayMode)
            .map(({ mode, icon, label }) => (
              <IconButton
                key={mode}
                icon={icon}
                label={l10n(label)}
                color="#fff"
                onTap={() => onDisplayMode(mode)}
              />
            ))}
      </div>
      {isSmall && file.state === "here" && !isBroken && <PlayButton player={player} />}
    </section>
  );
}

function Download({ fileId }: { fileId: number }) {
  const { l10n } = useL10n();
  const progress = useDownloadProgress(fileId);
  return (
    <ProgressRing
      fraction={progress?.fraction}
      size={46}
      stroke={3}
      color="#fff"
      trackColor="rgb(255 255 255 / 0.24)"
      label={l10n("videoPlayerLoading")}
    />
  );
}

function PlayButton({ player }: { player: RefObject<HTMLVideoElement | null> }) {
  const { l10n } = useL10n();
  const [isPlaying, setPlaying] = useState(true);
  useEffect(() => {
    const video = player.current!;
    const follow = () => setPlaying(!video.paused);
    const events = ["play", "pause", "ended"] as const;
    follow();
    for (const event of events) video.addEventListener(event, follow);
    return () => {
      for (const event of events) video.removeEventListener(event, follow);
    };
  }, [player]);
  const toggle = () => {
    const video = player.current!;
    if (video.paused) void video.play().catch(() => setPlaying(false));
    else video.pause();
  };
  return (
    <span className={styles.play}>
      <IconButton
        icon={isPlaying ? "pauseSolid" : "playSolid"}
        label={l10n(isPlaying ? "musicPlayerPause" : "musicPlayerPlay")}
        color="#fff"
        size={26}
        target={48}
        onTap={toggle}
      />
    </span>
  );
}
