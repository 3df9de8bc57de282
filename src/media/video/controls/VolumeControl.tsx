/*
 * Pairs a mute button with an optional slider that runs from 0 to 1 in hundredths. Both write to
 * the player and are drawn again from its `volume` and `isMuted`, so neither holds a state of its
 * own. Without `width` only the button is left, as in the floating window.
 */
import type { CSSProperties, KeyboardEvent } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import styles from "./Slider.module.css";
import type { Controls } from "./useControls.ts";

interface VolumeControlProps {
  player: VideoPlayer;
  controls: Controls;
  /** Of the slider; none without it. */
  width?: number;
}

export function VolumeControl({ player, controls, width }: VolumeControlProps) {
  const { l10n } = useL10n();
  const volume = useSelector(player, (model) => model.volume);
  const isMuted = useSelector(player, (model) => model.isMuted);
  return (
    <>
      <IconButton
        icon={isMuted ? "speakerOff" : "speaker"}
        label={l10n(isMuted ? "callUnmute" : "callMute")}
        onTap={() => {
          player.toggleMute();
          // Counts the tap as use of the controls, as letting go of the slider does.
          controls.reveal();
        }}
      />
      {width && (
        <input
          type="range"
          className={styles.slider}
          style={{ flex: "none", width, "--at": volume } as CSSProperties}
          min={0}
          max={1}
          step={0.01}
          value={volume}
          aria-label={l10n("notificationSound")}
          onKeyDown={keepSidewaysKeys}
          onPointerDown={controls.keepShown}
          onPointerUp={controls.reveal}
          onChange={(event) => player.setVolume(Number(event.currentTarget.value))}
        />
      )}
    </>
  );
}

/** Elsewhere in the player they move the video. */
function keepSidewaysKeys(event: KeyboardEvent): void {
  // Only the way up to the player's key handler is cut; the browser's own action stays, so the
  // slider still moves. Other keys go on to the player.
  if (event.key === "ArrowLeft" || event.key === "ArrowRight") event.stopPropagation();
}
