import { type ReactNode, useLayoutEffect, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { Divider } from "../../components/Divider.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { VideoPlayerView } from "../../media/video/VideoPlayerView.tsx";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import styles from "./VideoSplitHost.module.css";

const usual = 0.42;
const smallest = 0.25;
const largest = 0.72;

/** The program, and beside it (above it where that suits the window better) the video that plays on. */
export function VideoSplitHost({ children }: { children: ReactNode }) {
  const { l10n } = useL10n();
  const { video } = useModels();
  const player = useSelector(video, (playback) => playback.inPane);
  const isWide = useLogicalSize(({ width, height }) => width >= 760 && width > height);
  const host = useRef<HTMLDivElement>(null);
  const fraction = useRef(usual);
  const { td } = useAccount();
  // Another account begins anew.
  useLayoutEffect(() => {
    fraction.current = usual;
    host.current!.style.removeProperty("--video-fraction");
  }, [td]);
  const resize = (by: number) => {
    const { offsetWidth, offsetHeight, style } = host.current!;
    const change = isWide ? -by / offsetWidth : by / offsetHeight;
    fraction.current = Math.min(largest, Math.max(smallest, fraction.current + change));
    style.setProperty("--video-fraction", `${fraction.current * 100}%`);
  };
  return (
    <div ref={host} className={styles.host} data-video={player ? (isWide ? "beside" : "above") : undefined}>
      <div className={styles.program}>{children}</div>
      {player && (
        <>
          <Divider
            isVertical={isWide}
            className={styles.divider}
            label={l10n("videoPlayerSplitScreen")}
            onDrag={resize}
          />
          <div className={styles.video}>
            <VideoPlayerView
              key={player.session.video.id}
              player={player}
              playback={video}
              mode="split"
              onClose={() => video.close()}
            />
          </div>
        </>
      )}
    </div>
  );
}
