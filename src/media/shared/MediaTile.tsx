import { memo, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { durationText } from "../../l10n/durationText.ts";
import { listed } from "../../l10n/listed.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { coverLabel, SpoilerCover, useSpoiler } from "../spoilers/SpoilerCover.tsx";
import { MediaMenuButton } from "./MediaMenuButton.tsx";
import { previewOf } from "./previewOf.ts";
import styles from "./SharedMediaView.module.css";

interface MediaTileProps {
  message: ChatMessage;
  isResting: boolean;
  onOpen: (message: ChatMessage, tile: Element | null) => void;
}

export const MediaTile = memo(
  function MediaTile({ message, isResting, onOpen }: MediaTileProps) {
    const { l10n } = useL10n();
    const tile = useRef<HTMLButtonElement>(null);
    const { video, videoDuration = 0 } = message;
    const { isCovered, onTap } = useSpoiler(message, () => onOpen(message, tile.current));
    const action = video ? "musicPlayerPlay" : "composerImage";
    const kind = isCovered ? coverLabel(message) : l10n(action);
    return (
      <div className={styles.tile}>
        <Pressable
          ref={tile}
          className={styles.target}
          label={listed(kind, DateText.listLabel(message.date))}
          onTap={onTap}
        >
          {isCovered ? (
            <SpoilerCover message={message} />
          ) : (
            <TDImage
              image={isResting ? previewOf(message) : { id: 0, miniThumb: message.image?.miniThumb }}
            />
          )}
          {video && !isCovered && (
            <span className={styles.veil}>
              <AppIcon icon="playSolid" size={18} />
            </span>
          )}
          {videoDuration > 0 && (
            <span className={classNames(styles.length, text.tiny)}>{durationText(videoDuration)}</span>
          )}
        </Pressable>
        <MediaMenuButton message={message} size={14} target={22} color="#fff" className={styles.menu} />
      </div>
    );
  },
  (last, next) => last.message === next.message && last.isResting === next.isResting,
);
