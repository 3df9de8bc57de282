import { useState } from "react";
import { classNames } from "../../../../base/classNames.ts";
import { ProgressRing } from "../../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../../components/icons/AppIcon.tsx";
import { sizeText } from "../../../../l10n/sizeText.ts";
import text from "../../../../theme/text.module.css";
import { addressOf, type BatchItem, isPicture } from "./MediaBatch.ts";
import styles from "./MediaSendSheet.module.css";
import { useDrawnPhoto } from "./useDrawnPhoto.ts";

const unknownFormatSide = 1600;

/** The item in view, as large as there is room. */
export function ItemPreview({ item }: { item: BatchItem }) {
  const { file, kind } = item;
  return (
    <div className={styles.preview} data-long={file.isTooLong || undefined}>
      {isPicture(item) ? (
        <Photo address={addressOf(item)} name={file.name} />
      ) : (
        <>
          <span className={styles.tile}>
            <AppIcon icon={kind === "document" ? "fileSolid" : "videoSolid"} size={40} />
          </span>
          <span className={classNames(styles.name, text.bodyLarge)} dir="auto">
            {file.name}
          </span>
          <span className={classNames(styles.size, text.footnote)}>{sizeText(file.size)}</span>
        </>
      )}
    </div>
  );
}

function Photo({ address, name }: { address: string; name: string }) {
  // Formats that the browser doesn't show are drawn for it.
  const [isUnknown, setUnknown] = useState(false);
  const drawn = useDrawnPhoto(isUnknown ? address : undefined, unknownFormatSide);
  const shown = isUnknown ? drawn.address : address;
  if (drawn.hasFailed) return <AppIcon icon="photo" size={64} />;
  if (!shown) return <ProgressRing size={30} color="#fff" />;
  return (
    <img
      src={shown}
      alt={name}
      onLoad={({ currentTarget: { naturalWidth, naturalHeight, style } }) =>
        style.setProperty("--ratio", String(naturalWidth / naturalHeight))
      }
      onError={() => setUnknown(true)}
    />
  );
}
