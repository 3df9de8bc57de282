import type { CSSProperties } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { durationText } from "../../l10n/durationText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import styles from "./SeekBar.module.css";
import type { VoicePlayer } from "./VoicePlayer.ts";

interface SeekBarProps {
  player: VoicePlayer;
  /** Seconds; stands in until the file is open. */
  duration: number;
  disabled?: boolean;
}

/** How far a sound is, and the way to another position in it. Nothing but this is drawn anew while it plays. */
export function SeekBar({ player, duration, disabled }: SeekBarProps) {
  const { l10n } = useL10n();
  const total = useSelector(player, (playing) => playing.duration || duration);
  const position = useSelector(player, (playing) => playing.position);
  const fraction = total > 0 ? Math.min(1, position / total) : 0;
  return (
    <input
      type="range"
      className={styles.bar}
      style={{ "--fraction": fraction } as CSSProperties}
      min={0}
      max={1}
      step="any"
      value={fraction}
      disabled={disabled}
      aria-label={l10n("soundPosition")}
      aria-valuetext={`${durationText(Math.floor(position))} / ${durationText(Math.floor(total))}`}
      // The row around it would take a finger's way for a swipe.
      onPointerDown={(event) => event.stopPropagation()}
      onChange={(event) => player.seekFraction(duration, event.currentTarget.valueAsNumber)}
    />
  );
}
