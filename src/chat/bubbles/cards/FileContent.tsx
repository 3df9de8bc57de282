import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { DocumentFileRow } from "../../../media/documents/DocumentFileRow.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { CardBubble } from "./CardBubble.tsx";
import { CardCaption } from "./CardCaption.tsx";
import styles from "./FileContent.module.css";

/** A file, which can be fetched and opened. */
export function FileContent(props: ContentProps) {
  const { message, isOutgoing } = props;
  return (
    <CardBubble {...props} className={styles.card}>
      <DocumentFileRow
        document={message.document!}
        preview={message.image}
        titleColor="var(--text-color)"
        subtitleColor="var(--text-secondary)"
        actionColor="var(--text-link)"
        isUploading={isOutgoing && message.isSending}
        uploadGlyph={<UploadGlyph {...props} />}
      />
      <CardCaption {...props} />
    </CardBubble>
  );
}

/** How much of the file has left; a tap cancels it. */
export function UploadGlyph({ message, interactions }: Pick<ContentProps, "interactions" | "message">) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={styles.upload}
      label={l10n("countryPickerCancel")}
      onTap={() => interactions.onCancelSending(message)}
    >
      <ProgressRing
        fraction={message.uploadProgress}
        size={36}
        stroke={2.5}
        color="var(--text-accent)"
        trackColor="color-mix(in srgb, var(--text-accent) 20%, transparent)"
      />
      <AppIcon icon="close" size={16} />
    </Pressable>
  );
}
