import { useSelector } from "../../base/useSelector.ts";
import { durationText } from "../../l10n/durationText.ts";
import type { VoicePlayer } from "./VoicePlayer.ts";

interface PlayTimeProps {
  player: VoicePlayer;
  /** Seconds; stands in until the file is open. */
  duration: number;
  className?: string;
  textOf?: (seconds: number) => string;
}

/** Where in a sound the player is, and how long that is: "0:42/3:10". */
export function PlayTime({ player, duration, className, textOf = durationText }: PlayTimeProps) {
  const position = useSelector(player, (playing) => Math.floor(playing.position));
  const total = useSelector(player, (playing) => Math.floor(playing.duration || duration));
  return (
    <span className={className}>
      {textOf(position)}/{total > 0 ? textOf(total) : "--:--"}
    </span>
  );
}
