import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { PlayButton } from "../../../media/sound/PlayButton.tsx";
import { PlayTime } from "../../../media/sound/PlayTime.tsx";
import { SeekBar } from "../../../media/sound/SeekBar.tsx";
import type { VoicePlayer } from "../../../media/sound/VoicePlayer.ts";
import { useVoicePlayer } from "../../../media/sound/VoicePlayers.ts";
import type { MessageMusic } from "../../../records/MessageMedia.ts";
import text from "../../../theme/text.module.css";
import type { ContentProps } from "../ContentProps.ts";
import colors from "../frame/bubble.module.css";
import { CardBubble } from "./CardBubble.tsx";
import { CardCaption } from "./CardCaption.tsx";
import styles from "./MusicContent.module.css";

/** A piece of music, which plays in its card. */
export function MusicContent(props: ContentProps) {
  const music = props.message.music!;
  const { title, performer, cover, file } = music;
  const player = useVoicePlayer(props.message.id);
  return (
    <CardBubble {...props} className={classNames(styles.card, colors.incoming)}>
      <div className={styles.about}>
        <div className={styles.names}>
          <div className={classNames(text.twoLines, styles.title)} dir="auto">
            {title}
          </div>
          {performer && (
            <div className={classNames(text.twoLines, styles.performer)} dir="auto">
              {performer}
            </div>
          )}
        </div>
        <PlayButton
          className={styles.cover}
          sound={player}
          size={17}
          disabled={!file}
          onTap={() => void player.toggleAudio(file)}
        >
          {cover ? <TDImage image={cover} /> : <AppIcon icon="musicNote" size={28} />}
        </PlayButton>
      </div>
      <Foot player={player} music={music} />
      <CardCaption {...props} />
    </CardBubble>
  );
}

function Foot({ player, music: { duration } }: { player: VoicePlayer; music: MessageMusic }) {
  const { l10n } = useL10n();
  const isCurrent = useSelector(player, ({ currentFileId }) => currentFileId !== undefined);
  return (
    <div className={styles.foot}>
      {isCurrent ? (
        <>
          <SeekBar player={player} duration={duration} />
          <PlayTime className={styles.time} player={player} duration={duration} />
        </>
      ) : (
        <>
          <span className={styles.mark}>
            <AppIcon icon="musicNoteSolid" size={14} />
          </span>
          {l10n("vamtroMusicLabel")}
        </>
      )}
    </div>
  );
}
