import { useRef } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { durationText } from "../../../l10n/durationText.ts";
import { PlayButton } from "../../../media/sound/PlayButton.tsx";
import { SeekBar } from "../../../media/sound/SeekBar.tsx";
import type { VoicePlayer } from "../../../media/sound/VoicePlayer.ts";
import { useVoicePlayer } from "../../../media/sound/VoicePlayers.ts";
import { lifetimeText } from "../../../media/vanishing/lifetimeText.ts";
import text from "../../../theme/text.module.css";
import type { ContentProps } from "../ContentProps.ts";
import { CardBubble } from "./CardBubble.tsx";
import { CardCaption } from "./CardCaption.tsx";
import styles from "./VoiceContent.module.css";

/** A voice note, which plays in its bubble. */
export function VoiceContent(props: ContentProps) {
  const { file, duration } = props.message.voice!;
  const row = useRef<HTMLDivElement>(null);
  const player = useVoicePlayer(props.message, row);
  const lifetime = lifetimeText(props.message);
  return (
    <CardBubble {...props} className={styles.card}>
      <div ref={row} className={styles.row}>
        <PlayButton
          className={styles.play}
          sound={player}
          size={14}
          onTap={() => void player.toggleVoice(file)}
        />
        <SeekBar player={player} duration={duration} />
        <Time player={player} duration={duration} />
      </div>
      {lifetime && (
        <p className={classNames(styles.lifetime, text.footnote)}>
          <AppIcon icon="timer" size={14} />
          <span>{lifetime}</span>
        </p>
      )}
      <CardCaption {...props} />
    </CardBubble>
  );
}

/** How far it is; its length before it plays. */
function Time({ player, duration }: { player: VoicePlayer; duration: number }) {
  const seconds = useSelector(player, ({ isPlaying, position }) =>
    isPlaying || position > 0 ? Math.floor(position) : duration,
  );
  return <span className={styles.time}>{durationText(seconds)}</span>;
}
