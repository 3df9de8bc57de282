import { useRef } from "react";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessagePicture } from "../../../media/images/MessagePicture.tsx";
import { coverLabel, SpoilerCover, useSpoiler } from "../../../media/spoilers/SpoilerCover.tsx";
import type { ContentProps } from "../ContentProps.ts";
import styles from "./AlbumContent.module.css";
import type { AlbumTile } from "./buildTelegramMediaAlbumLayout.ts";

interface AlbumTileViewProps extends Pick<ContentProps, "message" | "interactions"> {
  tile: AlbumTile;
  /** Tells it from the others of its album. */
  number: number;
  /** How many pictures have no tile of their own. */
  hiddenCount: number;
}

export function AlbumTileView({ message, tile, number, hiddenCount, interactions }: AlbumTileViewProps) {
  const { l10n } = useL10n();
  const picture = useRef<HTMLButtonElement>(null);
  const isVideo = message.video !== undefined;
  const { isCovered, onTap } = useSpoiler(message, () =>
    isVideo
      ? interactions.onPlayVideo(message, { isMuted: false })
      : interactions.onOpenImage(message, picture.current),
  );
  const label = isVideo ? "musicPlayerPlay" : "composerImage";
  return (
    <Pressable
      ref={picture}
      className={styles.tile}
      style={{ ...tile }}
      label={`${isCovered ? coverLabel(message) : l10n(label)} ${number}`}
      data-message={message.id}
      {...(isVideo && { "data-video": "" })}
      onTap={onTap}
    >
      {isCovered ? <SpoilerCover message={message} /> : <MessagePicture image={message.image} showProgress />}
      {isVideo && !isCovered && (
        <span className={styles.play}>
          <AppIcon icon="playSolid" size={21} />
        </span>
      )}
      {hiddenCount > 0 && <span className={styles.more}>+{hiddenCount}</span>}
    </Pressable>
  );
}
