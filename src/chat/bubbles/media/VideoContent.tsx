/*
 * Draws a video message as a captioned, pressable picture with a play sign and its length. The
 * size is worked out from the message and the bubble's row, then the tap handler comes from
 * `useSpoiler`, which is given the playing as its callback. While the spoiler is covered, the
 * picture and the play sign aren't rendered at all, and the label is that of the cover.
 */
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { durationText } from "../../../l10n/durationText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { coverLabel, SpoilerCover, useSpoiler } from "../../../media/spoilers/SpoilerCover.tsx";
import { useBubbleWidth } from "../BubbleWidth.ts";
import type { ContentProps } from "../ContentProps.ts";
import { mediaSize } from "../mediaSizes.ts";
import { CaptionedMedia } from "./CaptionedMedia.tsx";
import styles from "./media.module.css";

/** A video or an animation: its picture, which plays when it is tapped. */
export function VideoContent(props: ContentProps) {
  const { message, interactions } = props;
  const { l10n } = useL10n();
  // One size serves both the captioned frame and the pressable picture, so the two can't drift
  // apart.
  const size = mediaSize(message, useBubbleWidth());
  const { isCovered, onTap } = useSpoiler(message, () =>
    interactions.onPlayVideo(message, { isMuted: false }),
  );
  // A missing length counts as 0, which shows no badge; a known one is shown on a covered video
  // too.
  const duration = message.videoDuration ?? 0;
  return (
    <CaptionedMedia {...props} {...size}>
      <Pressable
        className={styles.video}
        style={size}
        label={isCovered ? coverLabel(message) : l10n("musicPlayerPlay")}
        onTap={onTap}
      >
        {isCovered ? (
          <SpoilerCover message={message} />
        ) : (
          <>
            {message.image && <TDImage image={message.image} showProgress />}
            <span className={styles.play}>
              <AppIcon icon="playSolid" size={24} />
            </span>
          </>
        )}
        {duration > 0 && <span className={styles.duration}>{durationText(duration)}</span>}
      </Pressable>
    </CaptionedMedia>
  );
}
