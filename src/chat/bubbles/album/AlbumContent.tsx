import { useTheme } from "../../../theme/useTheme.ts";
import { useBubbleWidth } from "../BubbleWidth.ts";
import { CaptionText } from "../blocks/CaptionText.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { hasCaption } from "../hasCaption.ts";
import media from "../media/media.module.css";
import { OriginAbove } from "../media/OriginAbove.tsx";
import styles from "./AlbumContent.module.css";
import { AlbumReactions } from "./AlbumReactions.tsx";
import { AlbumTiles } from "./AlbumTiles.tsx";
import { albumInset, albumLayout } from "./albumLayout.ts";
import { isFileAlbum } from "./albumMessages.ts";
import { FileAlbum } from "./FileAlbum.tsx";

export interface AlbumContentProps extends Omit<ContentProps, "message"> {
  messages: readonly ContentProps["message"][];
}

export function AlbumContent({ messages, ...props }: AlbumContentProps) {
  return (
    <OriginAbove {...props} message={messages[0]!}>
      {isFileAlbum(messages) ? (
        <FileAlbum {...props} messages={messages} />
      ) : (
        <Gallery {...props} messages={messages} />
      )}
    </OriginAbove>
  );
}

function Gallery({ messages, ...props }: AlbumContentProps) {
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const { width, height, tiles } = albumLayout(messages, useBubbleWidth());
  const captioned = messages.filter(hasCaption);
  return (
    <div className={styles.bubble} style={{ width: width + 2 * albumInset, padding: albumInset }}>
      <div className={styles.tiles} style={{ width, height }}>
        <AlbumTiles messages={messages} tiles={tiles} interactions={props.interactions} />
        {showMeta && (
          <div className={media.over}>
            <MetaRow {...props} message={messages.at(-1)!} className={media.pill} />
          </div>
        )}
      </div>
      {captioned.length > 0 && (
        <div className={styles.caption}>
          {captioned.map((message, index) => (
            <div key={index} data-message={message.id}>
              <CaptionText message={message} interactions={props.interactions} />
            </div>
          ))}
        </div>
      )}
      <div className={styles.reactions}>
        <AlbumReactions messages={messages} interactions={props.interactions} />
      </div>
    </div>
  );
}
