import type { ChatMessage } from "../../records/ChatMessage.ts";
import { AlbumTiles } from "../bubbles/album/AlbumTiles.tsx";
import {
  buildTelegramMediaAlbumLayout,
  type MediaAlbumLayout,
} from "../bubbles/album/buildTelegramMediaAlbumLayout.ts";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import styles from "./PostPictures.module.css";

const nearlyFull = 0.85;

/** The pictures of a post in so much room; known before any of them is loaded. */
export function postPicturesLayout(messages: readonly ChatMessage[], width: number): MediaAlbumLayout {
  const items = messages.map(({ imageWidth, imageHeight }) => ({ width: imageWidth, height: imageHeight }));
  const layout = buildTelegramMediaAlbumLayout(items, {
    width,
    minRowHeight: 92,
    maxRowHeight: 280,
    maxSingleHeight: 420,
    minSingleHeight: 140,
  });
  // A narrow strip beside a picture looks like a mistake.
  if (layout.width < nearlyFull * width || layout.tiles.length !== 1) return layout;
  return { ...layout, width, tiles: layout.tiles.map((tile) => ({ ...tile, width })) };
}

interface PostPicturesProps {
  /** Photos and videos, one or several. */
  messages: readonly ChatMessage[];
  width: number;
  interactions: Pick<BubbleInteractions, "onOpenImage" | "onPlayVideo">;
}

export function PostPictures({ messages, width: room, interactions }: PostPicturesProps) {
  const { width, height, tiles } = postPicturesLayout(messages, room);
  return (
    <div className={styles.pictures} style={{ width, height }}>
      <AlbumTiles messages={messages} tiles={tiles} interactions={interactions as BubbleInteractions} />
    </div>
  );
}
