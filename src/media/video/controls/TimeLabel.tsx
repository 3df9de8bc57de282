/*
 * Writes either the position or the duration of the video as a time, whichever `of` names.
 */
import { useSelector } from "../../../base/useSelector.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import { timeText } from "./playerTexts.ts";
import styles from "./VideoControls.module.css";

export function TimeLabel({ player, of }: { player: VideoPlayer; of: "position" | "duration" }) {
  // Before the player is ready the position reads as zero, but the duration as dashes, since it
  // isn't known yet.
  const label = useSelector(player, (model) => {
    if (model.isReady) return timeText(model[of]);
    return of === "position" ? timeText(0) : "--:--";
  });
  return <span className={styles.time}>{label}</span>;
}
