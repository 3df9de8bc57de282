/*
 * Lays a range input over the player's position, counted in milliseconds while the player counts
 * in seconds. Two style variables carry the played and the loaded share as fractions for the
 * stylesheet. Dragging holds the controls in view and seeks at each change.
 */
import type { CSSProperties } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import { timeText } from "./playerTexts.ts";
import styles from "./Slider.module.css";
import type { Controls } from "./useControls.ts";

/** Shows and moves the position, before a bar that tells how much is loaded. */
export function Scrubber({ player, controls }: { player: VideoPlayer; controls: Controls }) {
  const { l10n } = useL10n();
  // Zero until the player is ready, which also disables the slider below.
  const duration = useSelector(player, (model) => (model.isReady ? model.duration : 0));
  const position = useSelector(player, (model) => (model.isReady ? model.position : 0));
  // Rounded to thousandths, so tiny steps of the download give the same value: 0.12341 and 0.12349
  // both become 0.123.
  const loaded = useSelector(player, (model) => Math.round(model.loadedFraction * 1000) / 1000);
  // The 1 stands in for a duration of zero, so that `at / most` is 0 and not NaN.
  const most = duration * 1000 || 1;
  // Capped, as a position may run past the duration. At 30 of 120 seconds this is 30000 of 120000,
  // so `--at` is 0.25.
  const at = Math.min(most, position * 1000);
  return (
    <input
      type="range"
      className={styles.slider}
      style={{ "--at": at / most, "--loaded": loaded } as CSSProperties}
      min={0}
      max={most}
      step={1}
      value={Math.round(at)}
      disabled={duration === 0}
      aria-label={l10n("videoPlayerPosition")}
      aria-valuetext={`${timeText(position)} / ${timeText(duration)}`}
      onPointerDown={controls.keepShown}
      onPointerUp={controls.reveal}
      onChange={(event) => player.seekTo(Number(event.currentTarget.value) / 1000)}
    />
  );
}
