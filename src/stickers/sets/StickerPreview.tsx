import { TDImage } from "../../components/pictures/TDImage.tsx";
import { MovingSticker } from "../StickerPicture.tsx";
import type { StickerItem } from "../stores/StickerItem.ts";
import { VideoStickerView } from "../video/VideoStickerView.tsx";
import styles from "./sets.module.css";

interface StickerPreviewProps {
  sticker: StickerItem;
  /** Of the corners of a still picture. */
  radius?: number;
}

/** A sticker in the cell of a grid, which it fills. */
export function StickerPreview({ sticker, radius }: StickerPreviewProps) {
  const { fileId, thumbnail, emoji, isTgs, isWebm } = sticker;
  const file = { id: fileId };
  if (isTgs) return <MovingSticker file={file} fallback={thumbnail} />;
  if (isWebm && thumbnail) return <VideoStickerView file={file} fallback={thumbnail} />;
  if (thumbnail) {
    return <TDImage image={thumbnail} fit="contain" cornerRadius={radius} style={{ background: "none" }} />;
  }
  return <span className={styles.emoji}>{emoji || "🎴"}</span>;
}
