import { useEffect, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { StoryRef } from "./StoryStore.ts";
import styles from "./StoryTime.module.css";

const photoMs = 5000;

interface StoryTimeProps {
  current: StoryRef;
  isRunning: boolean;
  /** It is shown for a fixed time; a video ends by itself. */
  isTimed: boolean;
  onEnd: () => void;
}

/** One bar for each story of a chat; that of the present one fills while it is looked at. */
export function StoryTime({ current, isRunning, isTimed, onEnd }: StoryTimeProps) {
  const { stories } = useAccount();
  const listed = useSelector(stories, (store) => store.find(current.chatId)?.storyIds);
  // Whoever answers a story keeps it although it's gone for others.
  const ids = listed?.includes(current.storyId) ? listed : [current.storyId];
  const bar = useRef<HTMLSpanElement>(null);
  const running = useRef<Animation>(null);
  const end = useRef(onEnd);
  end.current = onEnd;
  useEffect(() => {
    if (!isTimed) return;
    const frames = [{ transform: "scaleX(0)" }, { transform: "scaleX(1)" }];
    const animation = bar.current!.animate(frames, { duration: photoMs, fill: "forwards" });
    animation.pause();
    animation.onfinish = () => end.current();
    running.current = animation;
    return () => {
      animation.cancel();
      running.current = null;
    };
  }, [current, isTimed]);
  useEffect(() => {
    if (isRunning) running.current?.play();
    else running.current?.pause();
  }, [current, isTimed, isRunning]);
  return (
    <div className={styles.bars} aria-hidden>
      {ids.map((id) => (
        <span key={id} className={styles.bar} data-seen={id < current.storyId || undefined}>
          {id === current.storyId && <span ref={bar} className={styles.part} />}
        </span>
      ))}
    </div>
  );
}
