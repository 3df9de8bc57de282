/*
 * Creates a player for the story's video and keeps it in step with whether the story is running.
 * The outer component owns the player: an effect makes one for each story and disposes it, and the
 * inner component mounts once there is one. That one puts the player's picture into its div,
 * compares the player's state with `isRunning`, and reports an end, a failure or an outside pause
 * through the callbacks. Progress leaves as a CSS variable on the enclosing section.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { VideoPlayer } from "../../media/video/player/VideoPlayer.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./StoriesView.module.css";
import type { Story } from "./Story.ts";
import type { StoryShow } from "./StoryShow.ts";

interface StoryVideoProps {
  story: Story;
  /** In which it is one of many. */
  show: StoryShow;
  isRunning: boolean;
  /** Something else has paused it, as the desktop's media keys do. */
  onPause: () => void;
  onEnd: () => void;
  onFail: () => void;
}

/** Plays a story's video once, while its picture stands in for what hasn't loaded. */
export function StoryVideo(props: StoryVideoProps) {
  const account = useAccount();
  const { platform } = useModels();
  const [player, setPlayer] = useState<VideoPlayer>();
  const { chatId, id, media } = props.story;
  // The story must have media with a video, since the assertions check nothing at run time. Any
  // change of story or account disposes the old player in the cleanup before the next one is made.
  useEffect(() => {
    const { video, videoDuration: duration } = media!;
    const session = { chatId, messageId: id, video: video!, duration, isFleeting: true };
    const opened = new VideoPlayer(session, props.show, account, platform);
    setPlayer(opened);
    return () => opened.dispose();
  }, [account, platform, chatId, id, media]);
  return (
    <>
      <TDImage image={media?.image} fit="contain" className={styles.picture} />
      {player && <Picture {...props} player={player} />}
    </>
  );
}

function Picture({ player, isRunning, onPause, onEnd, onFail }: StoryVideoProps & { player: VideoPlayer }) {
  const picture = useRef<HTMLDivElement>(null);
  const isReady = useSelector(player, (model) => model.isReady);
  const isPlaying = useSelector(player, (model) => model.isPlaying);
  // A failure ends the waiting too, else the ring would go on turning over a video that never
  // becomes ready.
  const isWaiting = useSelector(player, (model) => !model.failure && (!model.isReady || model.isStalled));
  const hasEnded = useSelector(player, (model) => model.hasEnded);
  const hasFailed = useSelector(player, (model) => model.failure !== null);
  // A share from 0 to 1: 3 of 12 gives 0.25. While the duration is still 0 it stays 0 instead of
  // dividing by it.
  const played = useSelector(player, ({ position, duration }) => (duration > 0 ? position / duration : 0));
  useLayoutEffect(() => {
    const shown = player.picture.showIn(picture.current!);
    return () => shown.dispose();
  }, [player]);
  const wasRunning = useRef(false);
  // Acts only when the player and `isRunning` differ, so the toggle can't go the wrong way. If
  // `isRunning` was true in the last run as well, the player stopped by itself and the owner is
  // told; otherwise the player follows. An ended video is left out, or its stop would count as a
  // pause. The ref is written before the early return so that each run is remembered.
  useEffect(() => {
    const goesOn = isRunning && wasRunning.current;
    wasRunning.current = isRunning;
    if (!isReady || hasEnded || isPlaying === isRunning) return;
    if (goesOn) onPause();
    else player.togglePlay();
  }, [player, isReady, isPlaying, hasEnded, isRunning]);
  useEffect(() => {
    if (hasEnded) onEnd();
  }, [hasEnded]);
  useEffect(() => {
    if (hasFailed) onFail();
  }, [hasFailed]);
  useLayoutEffect(() => {
    // The bar stands in the header of the view around it.
    picture.current!.closest("section")?.style.setProperty("--played", String(played));
    return () => void picture.current?.closest("section")?.style.removeProperty("--played");
  }, [played]);
  return (
    <>
      <div ref={picture} className={styles.video} data-ready={isReady || undefined} />
      {isWaiting && (
        <div className={styles.middle}>
          <ProgressRing size={32} color="#fff" />
        </div>
      )}
    </>
  );
}
