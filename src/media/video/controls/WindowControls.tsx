/*
 * Lays a large play button over the small window and a single row along its bar. The position,
 * volume and fullscreen buttons sit in `medium` wrappers and the speed in a `wide` one, so the
 * stylesheet can drop them by width, while the play button and the scrubber have no such wrapper.
 * The volume has no slider here, and leaving for fullscreen goes through `playback`.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import { speedText } from "./playerTexts.ts";
import { Scrubber } from "./Scrubber.tsx";
import { TimeLabel } from "./TimeLabel.tsx";
import type { VideoControlsProps } from "./VideoControls.tsx";
import { VideoPlayButton } from "./VideoPlayButton.tsx";
import { VolumeControl } from "./VolumeControl.tsx";
import styles from "./WindowControls.module.css";

/** The controls of the small floating window: the narrower it is, the fewer. */
export function WindowControls({ player, playback, controls }: VideoControlsProps) {
  const { l10n } = useL10n();
  // Only shown here, as plain text: this window offers no menu to change the speed. The selector
  // returns the finished text, so the label changes just when that does.
  const speed = useSelector(player, (model) => speedText(model.speed));
  return (
    <>
      <VideoPlayButton player={player} size={30} className={styles.play} />
      <div className={styles.bar}>
        <div className={`${styles.row} ${text.tiny}`}>
          <span className={styles.medium}>
            <TimeLabel player={player} of="position" />
          </span>
          <Scrubber player={player} controls={controls} />
          <span className={styles.medium}>
            <VolumeControl player={player} controls={controls} />
          </span>
          <span className={styles.wide}>{speed}</span>
          <span className={styles.medium}>
            <IconButton
              icon="fullscreen"
              label={l10n("videoPlayerFullscreen")}
              onTap={() => playback.show("fullscreen")}
            />
          </span>
        </div>
      </div>
    </>
  );
}
