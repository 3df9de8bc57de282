import { AlbumTileView } from "../../chat/bubbles/album/AlbumTileView.tsx";
import {
  buildTelegramMediaAlbumLayout,
  type MediaAlbumLayout,
} from "../../chat/bubbles/album/buildTelegramMediaAlbumLayout.ts";
import type { BubbleInteractions } from "../../chat/bubbles/BubbleInteractions.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import styles from "./PostPictures.module.css";

/** The pictures of a post in so much room; known before any of them is loaded. */
export function postPicturesLayout(messages: readonly ChatMessage[], width: number): MediaAlbumLayout {
  const items = messages.map(({ imageWidth, imageHeight }) => ({ width: imageWidth, height: imageHeight }));
  return buildTelegramMediaAlbumLayout(items, {
    width,
    minRowHeight: 92,
    maxRowHeight: 280,
    maxSingleHeight: 420,
    minSingleHeight: 140,
  });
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
      {tiles.map((tile, index) => (
        <AlbumTileView
          key={messages[index]!.id}
          message={messages[index]!}
          tile={tile}
          hiddenCount={index === tiles.length - 1 ? messages.length - tiles.length : 0}
          interactions={interactions as BubbleInteractions}
        />
      ))}
    </div>
  );
}
