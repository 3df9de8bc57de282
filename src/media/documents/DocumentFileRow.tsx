import { type CSSProperties, type ReactNode, useEffect, useMemo, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { MessageDocument } from "../../records/MessageMedia.ts";
import { shortFileName } from "../../records/parse/text/shortFileName.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { DocumentFile } from "./DocumentFile.ts";
import styles from "./DocumentFileRow.module.css";
import { fileSizeText } from "./fileSizeText.ts";

interface DocumentFileRowProps {
  document: MessageDocument;
  /** What the file looks like, if Telegram has a small picture of it. */
  preview?: TdFileRef;
  titleColor?: string;
  subtitleColor?: string;
  actionColor?: string;
  /** The message with the document is being sent. */
  isUploading?: boolean;
  /** Stands in the place of the file's glyph meanwhile. */
  uploadGlyph?: ReactNode;
  compact?: boolean;
}

/** A document by its name and size. A tap fetches it, or opens it outside the program. */
export function DocumentFileRow(props: DocumentFileRowProps) {
  const { document, preview, isUploading = false, uploadGlyph, compact = false } = props;
  const file = useDocumentFile(document);
  const row = useRef<HTMLButtonElement>(null);
  const size = compact ? 40 : 44;
  const style = {
    "--glyph-size": `${size}px`,
    "--title": props.titleColor,
    "--subtitle": props.subtitleColor,
    "--action": props.actionColor,
  } as CSSProperties;
  return (
    <div className={styles.row} style={style}>
      {isUploading && uploadGlyph ? (
        uploadGlyph
      ) : (
        <Glyph file={file} preview={preview} size={size} onCancel={() => row.current?.focus()} />
      )}
      <Pressable
        ref={row}
        className={styles.text}
        onTap={isUploading ? undefined : () => void file.activate().catch(showFailure)}
      >
        <span className={styles.name} dir="auto">
          {shortFileName(document.fileName)}
        </span>
        <Subtitle file={file} isUploading={isUploading} />
      </Pressable>
    </div>
  );
}

function useDocumentFile(document: MessageDocument): DocumentFile {
  const { files } = useAccount();
  const id = document.file?.id;
  // A message that changed still has the same file.
  const file = useMemo(() => new DocumentFile(document, files), [files, id]);
  useEffect(() => {
    if (!file.id) return;
    const connection = file.connect();
    return () => connection.dispose();
  }, [file]);
  return file;
}

interface GlyphProps {
  file: DocumentFile;
  preview: TdFileRef | undefined;
  size: number;
  onCancel: () => void;
}

/** A button only while there is something to cancel; otherwise it belongs to the row's own. */
function Glyph({ file, preview, size, onCancel }: GlyphProps) {
  const { l10n } = useL10n();
  const phase = useSelector(file, ({ phase }) => phase);
  const picture = preview && <TDImage image={preview} className={styles.preview} />;
  if (phase === "done")
    return (
      <span className={styles.glyph}>{picture ?? <AppIcon icon="fileTextSolid" size={0.48 * size} />}</span>
    );
  if (phase === "idle")
    return (
      <span className={styles.glyph}>
        {picture}
        <AppIcon icon="download" size={0.42 * size} />
      </span>
    );
  return (
    <Pressable
      className={styles.glyph}
      label={l10n("countryPickerCancel")}
      onTap={() => {
        file.cancel();
        onCancel();
      }}
    >
      {picture}
      <Progress file={file} size={size} />
      <AppIcon icon="close" size={0.42 * size} />
    </Pressable>
  );
}

function Progress({ file, size }: { file: DocumentFile; size: number }) {
  const fraction = useSelector(file, ({ received, total }) =>
    received < 1 || total < 1 ? undefined : Math.min(1, received / total),
  );
  return (
    <ProgressRing
      fraction={fraction}
      size={size}
      stroke={2.4}
      color="#fff"
      trackColor="rgb(255 255 255 / 0.28)"
    />
  );
}

function Subtitle({ file, isUploading }: { file: DocumentFile; isUploading: boolean }) {
  const { l10n, t } = useL10n();
  const phase = useSelector(file, ({ phase }) => phase);
  const received = useSelector(file, ({ received }) => fileSizeText(received));
  // Telegram takes no empty files: without a size it isn't known yet.
  const total = useSelector(file, ({ total }) => (total > 0 ? fileSizeText(total) : ""));
  if (isUploading) return <span className={styles.subtitle}>{total}</span>;
  if (phase === "downloading") {
    return (
      <span className={styles.subtitle}>
        {t("fileDetailInlineProgress", { value1: received, value2: total })}
      </span>
    );
  }
  return (
    <span className={styles.subtitle}>
      {total && `${total} - `}
      <b className={styles.action}>{l10n(phase === "done" ? "fileDetailOpen" : "fileDetailDownload")}</b>
    </span>
  );
}
