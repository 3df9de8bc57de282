import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { PlayButton } from "../../../media/sound/PlayButton.tsx";
import { PlayTime } from "../../../media/sound/PlayTime.tsx";
import { SeekBar } from "../../../media/sound/SeekBar.tsx";
import { useModels } from "../../../models/useModels.ts";
import text from "../../../theme/text.module.css";
import type { ContentProps } from "../ContentProps.ts";
import colors from "../frame/bubble.module.css";
import { CardBubble } from "./CardBubble.tsx";
import { CardCaption } from "./CardCaption.tsx";
import styles from "./MusicContent.module.css";

/** What another piece does isn't shown here. */
const silence = { isLoading: false, isPlaying: false, addListener: () => ({ dispose() {} }) };

/** A piece of music. It plays in the program's player, which goes on when the chat is left. */
export function MusicContent(props: ContentProps) {
  const { title, performer, cover, file, duration } = props.message.music!;
  const { l10n } = useL10n();
  const player = useModels().music;
  const isCurrent = useSelector(player, () => player.isActive(file));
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
          sound={isCurrent ? player : silence}
          size={17}
          disabled={!file}
          onTap={() => props.interactions.onPlayMusic(props.message)}
        >
          {cover ? <TDImage image={cover} /> : <AppIcon icon="musicNote" size={28} />}
        </PlayButton>
      </div>
      <div className={styles.foot}>
        {isCurrent ? (
          <>
            <SeekBar player={player.player} duration={duration} />
            <PlayTime className={styles.time} player={player.player} duration={duration} />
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
      <CardCaption {...props} />
    </CardBubble>
  );
}
