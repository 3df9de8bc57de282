import { useRef } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessagePicture } from "../../../media/images/MessagePicture.tsx";
import { showImages } from "../../../media/images/showImages.tsx";
import { coverLabel, SpoilerCover, useSpoiler } from "../../../media/spoilers/SpoilerCover.tsx";
import type { PictureInText } from "../../../records/MessageTextEntity.ts";
import { fitSize } from "../../bubbles/mediaSizes.ts";
import { isProtected } from "../copy/copyOnTap.ts";
import styles from "./blocks.module.css";

const largest = 400;

/** A picture between the lines of a text. */
export function PictureBlock({ picture }: { picture: PictureInText }) {
  const { l10n } = useL10n();
  const frame = useRef<HTMLButtonElement>(null);
  const { isCovered, onTap } = useSpoiler(picture, () => {
    const mayBeSaved = !isProtected(frame.current!);
    void showImages([picture.image!], 0, frame.current, { mayBeSaved: async () => mayBeSaved });
  });
  const size = { width: picture.imageWidth, height: picture.imageHeight };
  const { width, height } = fitSize(size, largest, largest, { width: largest, height: largest });
  return (
    <Pressable
      ref={frame}
      className={styles.picture}
      style={{ width, aspectRatio: width / height }}
      label={isCovered ? coverLabel(picture) : l10n("composerImage")}
      onTap={onTap}
    >
      {isCovered ? <SpoilerCover message={picture} /> : <MessagePicture image={picture.image} showProgress />}
    </Pressable>
  );
}
