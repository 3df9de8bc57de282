import { useTheme } from "../../../theme/useTheme.ts";
import { FormattedText } from "../../richText/FormattedText.tsx";
import { MetaRow } from "../frame/MetaRow.tsx";
import type { AlbumContentProps } from "./AlbumContent.tsx";
import { captionedMessage } from "./albumMessages.ts";
import styles from "./FileAlbum.module.css";

/** Files that were sent together, one below the other. */
export function FileAlbum({ messages, ...props }: AlbumContentProps) {
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const captioned = captionedMessage(messages);
  return (
    <div className={styles.bubble}>
      {messages.map(({ id, document, music }) => (
        <div key={id} dir="auto">
          {document?.fileName ?? music?.title}
        </div>
      ))}
      <FormattedText
        text={captioned?.text ?? ""}
        entities={captioned?.textEntities ?? []}
        onCommand={props.interactions.onSendCommand}
        end={showMeta && <MetaRow {...props} message={messages.at(-1)!} />}
      />
    </div>
  );
}
