import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { dotted } from "../../../l10n/dotted.ts";
import { durationText } from "../../../l10n/durationText.ts";
import { DocumentFileRow } from "../../../media/documents/DocumentFileRow.tsx";
import text from "../../../theme/text.module.css";
import type { ContentProps } from "../ContentProps.ts";
import { UploadGlyph } from "../cards/FileContent.tsx";
import styles from "./FileAlbum.module.css";

/** One file of several. */
export function FileAlbumRow({ message, isOutgoing, interactions }: Omit<ContentProps, "isRead">) {
  const { document, music } = message;
  if (document) {
    return (
      <DocumentFileRow
        document={document}
        preview={message.image}
        titleColor="var(--text-color)"
        subtitleColor="var(--text-secondary)"
        actionColor="var(--text-link)"
        isUploading={isOutgoing && message.isSending}
        uploadGlyph={<UploadGlyph message={message} interactions={interactions} />}
        compact
      />
    );
  }
  const { title = "—", performer, duration = 0, cover } = music ?? {};
  const picture = message.image ?? cover;
  return (
    <Pressable className={styles.music} onTap={() => interactions.onPlayMusic(message)}>
      {picture ? (
        <TDImage image={picture} cornerRadius={8} className={styles.cover} />
      ) : (
        <span className={styles.glyph}>
          <AppIcon icon="fileSolid" size={38} />
          <span className={styles.badge}>MP3</span>
        </span>
      )}
      <span className={styles.lines}>
        <span className={classNames(text.twoLines, styles.title)} dir="auto">
          {title}
        </span>
        <span className={styles.about} dir="auto">
          {dotted(performer, duration > 0 && durationText(duration))}
        </span>
      </span>
    </Pressable>
  );
}
