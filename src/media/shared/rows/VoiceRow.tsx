/*
 * Draws one voice note of a shared media list: a mark to play, pause or show loading, a title, a
 * progress bar and a line with duration, date and chat. The row holds no playback state of its
 * own. Its selectors read the shared player and first ask whether this row's file is the current
 * one, so another note's playback leaves the row at rest. A tap goes to the player or to the
 * message in its chat, and what the player does then comes back through the same selectors.
 */
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { dotted } from "../../../l10n/dotted.ts";
import { useDateText } from "../../../l10n/useDateText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useTelegramText } from "../../../l10n/useTelegramText.ts";
import text from "../../../theme/text.module.css";
import type { VoicePlayer } from "../../sound/VoicePlayer.ts";
import { lifetimeText } from "../../vanishing/lifetimeText.ts";
import { useMediaActions } from "../useMediaActions.ts";
import { useSource } from "../useSource.ts";
import styles from "./MediaRow.module.css";
import { MediaRow, type RowProps } from "./MediaRow.tsx";
import { durationOf, fromSource } from "./texts.ts";

/** `player` is that of the whole list: one note is heard at a time. */
export function VoiceRow({ message, player }: RowProps & { player: VoicePlayer }) {
  const { listLabel } = useDateText();
  const { l10n } = useL10n();
  const texts = useTelegramText();
  const source = useSource(message);
  const { openSource } = useMediaActions();
  const { file, duration = 0 } = message.voice ?? {};
  // Without the test for `undefined`, a message that has no voice file would count as current
  // whenever the player's own id is `undefined` too.
  const isCurrent = useSelector(
    player,
    ({ currentFileId }) => file !== undefined && currentFileId === file.id,
  );
  const isLoading = useSelector(player, (playing) => isCurrent && playing.isLoading);
  const isPlaying = useSelector(player, (playing) => isCurrent && playing.isPlaying);
  // Rounded down, so that the selected value changes once a second: 3.1 and 3.9 both give 3.
  // During the first second it is 0, and the line below shows the length alone.
  const second = useSelector(player, ({ position }) => (isCurrent ? Math.floor(position) : 0));
  const length = durationOf(duration);
  return (
    <MediaRow
      message={message}
      // What vanishes is heard where its sender learns of it.
      onTap={() => (lifetimeText(message) ? openSource(message) : void player.toggleVoice(file))}
      picture={
        <span className={classNames(styles.round, styles.voice)}>
          {isLoading ? (
            <ProgressRing size={18} color="currentColor" />
          ) : (
            <AppIcon icon={isPlaying ? "pauseSolid" : "playSolid"} size={18} />
          )}
        </span>
      }
    >
      <strong className={classNames(styles.title, text.callout)} dir="auto">
        {source.sender || (message.isOutgoing ? l10n("chatMeLabel") : texts("sharedMediaVoiceMessages"))}
      </strong>
      <VoiceProgress player={player} isCurrent={isCurrent} duration={duration} />
      <span className={styles.line}>
        {dotted(
          second > 0 ? `${durationOf(second)} / ${length}` : length,
          listLabel(message.date),
          fromSource(source.chat),
        )}
      </span>
    </MediaRow>
  );
}

/** Apart from its row, which needn't be drawn with every step. */
function VoiceProgress(props: { player: VoicePlayer; isCurrent: boolean; duration: number }) {
  const { player, isCurrent, duration } = props;
  const share = useSelector(player, (playing) => {
    // The player's duration is preferred to the message's, which steps in while the former is 0 or
    // not a number. At 15 of 60 seconds the share is 0.25 and the bar 25% wide; a position past
    // the end stays at 1.
    const total = playing.duration || duration;
    return isCurrent && total > 0 ? Math.min(1, playing.position / total) : 0;
  });
  return (
    <span className={styles.progress}>
      <span style={{ width: `${share * 100}%` }} />
    </span>
  );
}
