/*
 * Shows the action a tap will take, not the present state: a pause sign while the video plays. It
 * can't be tapped until the player is ready.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { VideoPlayer } from "../player/VideoPlayer.ts";

interface PlayButtonProps {
  player: VideoPlayer;
  /**
   * Of the icon. The area that takes the tap is 1.7 times as large, rounded: 28 gives 47.6 and so
   * 48, 22 gives 37.
   */
  size: number;
  className?: string;
}

export function VideoPlayButton({ player, size, className }: PlayButtonProps) {
  const { l10n } = useL10n();
  const isPlaying = useSelector(player, (model) => model.isPlaying);
  const isReady = useSelector(player, (model) => model.isReady);
  return (
    <IconButton
      icon={isPlaying ? "pauseSolid" : "playSolid"}
      label={l10n(isPlaying ? "musicPlayerPause" : "musicPlayerPlay")}
      size={size}
      target={Math.round(size * 1.7)}
      className={className}
      disabled={!isReady}
      onTap={() => player.togglePlay()}
    />
  );
}
