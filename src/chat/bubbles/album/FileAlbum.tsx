import { useTheme } from "../../../theme/useTheme.ts";
import { CardCaption } from "../cards/CardCaption.tsx";
import { MetaRow } from "../frame/MetaRow.tsx";
import { hasCaption } from "../hasCaption.ts";
import type { AlbumContentProps } from "./AlbumContent.tsx";
import { AlbumReactions } from "./AlbumReactions.tsx";
import styles from "./FileAlbum.module.css";
import { FileAlbumRow } from "./FileAlbumRow.tsx";

/** Files that were sent together, one below the other. */
export function FileAlbum({ messages, ...props }: AlbumContentProps) {
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  return (
    <div className={styles.bubble}>
      {messages.map((message, index) => (
        <div key={index} className={styles.row} data-message={message.id}>
          <FileAlbumRow {...props} message={message} />
        </div>
      ))}
      {messages.filter(hasCaption).map((message, index) => (
        <div key={index} data-message={message.id}>
          <CardCaption {...props} message={message} />
        </div>
      ))}
      <AlbumReactions messages={messages} interactions={props.interactions}>
        {showMeta && <MetaRow {...props} message={messages.at(-1)!} className={styles.end} />}
      </AlbumReactions>
    </div>
  );
}
