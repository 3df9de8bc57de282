import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { dotted } from "../../../l10n/dotted.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { useDateText } from "../../../l10n/useDateText.ts";
import text from "../../../theme/text.module.css";
import { SpoilerCover, useSpoiler } from "../../spoilers/SpoilerCover.tsx";
import { previewOf } from "../previewOf.ts";
import frame from "../SharedMediaView.module.css";
import { useMediaActions, useSharedMedia } from "../useMediaActions.ts";
import { useSource } from "../useSource.ts";
import styles from "./MediaRow.module.css";
import { MediaRow, type RowProps } from "./MediaRow.tsx";
import { downloadLabel, durationOf, fromSource, videoTitle } from "./texts.ts";

export function VideoRow({ message }: RowProps) {
  const { listLabel } = useDateText();
  const media = useSharedMedia();
  const { playVideo } = useMediaActions();
  const state = useSelector(media, () => media.fileState(message));
  const { chat: source, sender: writer } = useSource(message);
  const sender = writer === source ? "" : writer;
  const duration = durationOf(message.videoDuration);
  const { isCovered, onTap } = useSpoiler(message, () => playVideo(message));
  return (
    <MediaRow
      message={message}
      onTap={onTap}
      picture={
        <span className={styles.video}>
          {isCovered ? (
            <SpoilerCover message={message} />
          ) : (
            <>
              <TDImage image={previewOf(message)} />
              <span className={frame.veil}>
                <AppIcon icon="playSolid" size={14} />
              </span>
            </>
          )}
          {duration && <span className={classNames(frame.length, text.tiny)}>{duration}</span>}
        </span>
      }
    >
      <span className={styles.titleLine}>
        <strong className={classNames(styles.longTitle, text.callout, text.twoLines)} dir="auto">
          {videoTitle(message)}
        </strong>
        {state?.isCompleted && (
          <span className={classNames(styles.badge, text.tiny)}>
            {telegramText("sharedMediaFilterDownloaded")}
          </span>
        )}
      </span>
      <span className={text.twoLines}>{dotted(listLabel(message.date), downloadLabel(state, 0))}</span>
      <span className={styles.line}>{[fromSource(source), sender].filter(Boolean).join(" | ")}</span>
    </MediaRow>
  );
}
