import { useTheme } from "../../../theme/useTheme.ts";
import { FormattedText } from "../../richText/FormattedText.tsx";
import { useBubbleWidth } from "../BubbleWidth.ts";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import media from "../media/media.module.css";
import { ReplyAbove } from "../media/ReplyAbove.tsx";
import styles from "./AlbumContent.module.css";
import { AlbumTileView } from "./AlbumTileView.tsx";
import { albumInset, albumLayout } from "./albumLayout.ts";
import { captionedMessage, isFileAlbum } from "./albumMessages.ts";
import { FileAlbum } from "./FileAlbum.tsx";

export interface AlbumContentProps extends Omit<ContentProps, "message"> {
  messages: readonly ContentProps["message"][];
}

export function AlbumContent({ messages, ...props }: AlbumContentProps) {
  return (
    <ReplyAbove {...props} message={messages[0]!}>
      {isFileAlbum(messages) ? (
        <FileAlbum {...props} messages={messages} />
      ) : (
        <Gallery {...props} messages={messages} />
      )}
    </ReplyAbove>
  );
}

function Gallery({ messages, ...props }: AlbumContentProps) {
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const { width, height, tiles } = albumLayout(messages, useBubbleWidth());
  const captioned = captionedMessage(messages);
  return (
    <div className={styles.bubble} style={{ width: width + 2 * albumInset, padding: albumInset }}>
      <div className={styles.tiles} style={{ width, height }}>
        {tiles.map((tile, index) => (
          <AlbumTileView
            key={messages[index]!.id}
            message={messages[index]!}
            tile={tile}
            hiddenCount={index === tiles.length - 1 ? messages.length - tiles.length : 0}
            interactions={props.interactions}
          />
        ))}
        {showMeta && (
          <div className={media.over}>
            <MetaRow {...props} message={messages.at(-1)!} className={media.pill} />
          </div>
        )}
      </div>
      {captioned && (
        <FormattedText
          className={styles.caption}
          text={captioned.text}
          entities={captioned.textEntities}
          onCommand={props.interactions.onSendCommand}
        />
      )}
    </div>
  );
}
