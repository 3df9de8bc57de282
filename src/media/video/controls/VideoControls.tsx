/*
 * Lays out the controls used in fullscreen and in the split pane: technical lines at the top, then
 * a row for playing and seeking and a row for the rest. The parts follow the player on their own,
 * so this component hardly needs to render again while a video plays. Changing the mode and
 * forwarding go through `playback`, everything else straight to the player.
 */
import { classNames } from "../../../base/classNames.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import text from "../../../theme/text.module.css";
import type { VideoPlayer } from "../player/VideoPlayer.ts";
import type { VideoPlayback } from "../VideoPlayback.tsx";
import type { VideoDisplayMode } from "../VideoSplitSession.ts";
import { LoadStateButton } from "./LoadStateButton.tsx";
import { ModeButton } from "./ModeButton.tsx";
import { Scrubber } from "./Scrubber.tsx";
import { SpeedButton } from "./SpeedButton.tsx";
import { TechnicalInfo } from "./TechnicalInfo.tsx";
import { TimeLabel } from "./TimeLabel.tsx";
import type { Controls } from "./useControls.ts";
import styles from "./VideoControls.module.css";
import { VideoPlayButton } from "./VideoPlayButton.tsx";
import { VolumeControl } from "./VolumeControl.tsx";

/**
 * Shared with `WindowControls`, so that `VideoPlayerView` can hand the same props to either of
 * them.
 */
export interface VideoControlsProps {
  player: VideoPlayer;
  playback: VideoPlayback;
  mode: VideoDisplayMode;
  /**
   * One object for the whole view: a menu or a drag in one part calls `keepShown` and so holds all
   * the others in view too.
   */
  controls: Controls;
}

/** The controls of a large picture: a row for the time and one for everything else. */
export function VideoControls(props: VideoControlsProps & { isCompact: boolean }) {
  // `isCompact` is set for small screens and for the split pane; it narrows the volume slider from
  // 110 to 64 and shrinks the play button from 28 to 22.
  const { player, playback, mode, controls, isCompact } = props;
  const { l10n } = useL10n();
  // Taken from where these controls are rendered, and passed on so that the pages for forwarding
  // lie over that navigator's.
  const navigator = useNavigator();
  return (
    <>
      <div className={styles.topBand} />
      <TechnicalInfo player={player} className={classNames(styles.info, text.tiny)} />
      <div className={classNames(styles.rows, isCompact && styles.compact, text.caption)}>
        <div className={styles.row}>
          <VideoPlayButton player={player} size={isCompact ? 22 : 28} />
          <TimeLabel player={player} of="position" />
          <Scrubber player={player} controls={controls} />
          <TimeLabel player={player} of="duration" />
        </div>
        <div className={classNames(styles.row, styles.secondary)}>
          <VolumeControl player={player} controls={controls} width={isCompact ? 64 : 110} />
          <SpeedButton player={player} controls={controls} />
          <LoadStateButton player={player} />
          <ModeButton mode={mode} onMode={(next) => playback.show(next)} controls={controls} />
          <IconButton
            icon="forward"
            label={l10n("messageActionForward")}
            onTap={() => playback.forward(navigator)}
          />
        </div>
      </div>
    </>
  );
}
