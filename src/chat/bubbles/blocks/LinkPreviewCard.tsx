import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { MessagePicture } from "../../../media/images/MessagePicture.tsx";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { MessageLinkPreview } from "../../../records/MessageLinkPreview.ts";
import { shortAddress } from "../../../records/parse/text/shortAddress.ts";
import { isSelectingText } from "../../richText/copy/copyOnTap.ts";
import { FormattedTextView } from "../../richText/FormattedTextView.tsx";
import { useBubbleWidth } from "../BubbleWidth.ts";
import { bubbleMaxWidth, linkPreviewSize } from "../mediaSizes.ts";
import styles from "./LinkPreviewCard.module.css";

interface LinkPreviewCardProps {
  preview: MessageLinkPreview;
  onCommand?: (command: string) => void;
}

/** What Telegram knows of the page behind a link. A tap anywhere opens it. */
export function LinkPreviewCard({ preview, onCommand }: LinkPreviewCardProps) {
  const navigator = useNavigator();
  const { links } = useModels();
  const picture = preview.image && <Picture preview={preview} />;
  const { url } = preview;
  const words = MessageLinkPreview.namedAddress(preview);
  const open = () => url !== "" && void links.open(navigator, url, { words });
  return (
    // biome-ignore lint/a11y/useSemanticElements: it holds text with links of its own
    <div
      role="link"
      tabIndex={0}
      className={styles.card}
      onClick={(event) => !isSelectingText(event.currentTarget) && open()}
      onKeyDown={(event) => {
        if (event.key !== "Enter" || event.repeat || event.target !== event.currentTarget) return;
        event.preventDefault();
        open();
      }}
    >
      {preview.showMediaAboveDescription && picture}
      {MessageLinkPreview.hasText(preview) && (
        <div className={styles.lines}>
          {preview.siteName && (
            <div dir="auto" className={styles.site}>
              {preview.siteName}
            </div>
          )}
          {preview.title && (
            <div dir="auto" className={styles.title}>
              {preview.title}
            </div>
          )}
          {preview.description && (
            <FormattedTextView
              text={preview.description}
              entities={preview.descriptionEntities}
              onCommand={onCommand}
            />
          )}
          {preview.displayUrl && <div className={styles.address}>{shortAddress(preview.displayUrl)}</div>}
        </div>
      )}
      {!preview.showMediaAboveDescription && picture}
    </div>
  );
}

function Picture({ preview }: { preview: MessageLinkPreview }) {
  const { width, height } = linkPreviewSize(preview, bubbleMaxWidth(useBubbleWidth()));
  return (
    <div className={styles.picture} style={{ width, aspectRatio: width / height }}>
      <MessagePicture image={preview.image} />
      {preview.video && (
        <span className={styles.play}>
          <AppIcon icon="playSolid" size={18} />
        </span>
      )}
    </div>
  );
}
