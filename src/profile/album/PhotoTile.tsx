/*
 * Draws one tile out of a whole list, because a tap hands the viewer the list, the position and
 * the tile's own element. The label counts from 1, so index 0 is read out as number 1.
 */
import { useRef } from "react";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { showImages } from "../../media/images/showImages.tsx";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import styles from "./PhotoTile.module.css";

/** One of several photos, as a square; a tap shows them all, beginning with it. */
export function PhotoTile({ photos, index }: { photos: readonly TdFileRef[]; index: number }) {
  const { l10n } = useL10n();
  const tile = useRef<HTMLButtonElement>(null);
  // The index must lie within photos; the mark only quiets the type check.
  const photo = photos[index]!;
  return (
    <Pressable
      ref={tile}
      className={styles.tile}
      label={`${l10n("composerImage")} ${index + 1}`}
      onTap={() => void showImages(photos, index, tile.current)}
    >
      <TDImage image={photo.thumbnail ?? photo} />
    </Pressable>
  );
}
