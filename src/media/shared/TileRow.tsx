import { useEffect, useState } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MediaTile } from "./MediaTile.tsx";
import styles from "./SharedMediaView.module.css";

const restMs = 120;

interface TileRowProps {
  items: readonly ChatMessage[];
  columns: number;
  /** In which column the first one stands. */
  begin: number;
  height: number;
  /** The list was being scrolled when the row came. */
  isPassing: boolean;
  onOpen: (message: ChatMessage, tile: Element | null) => void;
}

/** Rows that fly past only show the tiny pictures that came with their messages: they load nothing. */
export function TileRow({ items, columns, begin, height, isPassing, onOpen }: TileRowProps) {
  const [isResting, setResting] = useState(!isPassing);
  useEffect(() => {
    if (isResting) return;
    const timer = setTimeout(() => setResting(true), restMs);
    return () => clearTimeout(timer);
  }, [isResting]);
  return (
    <div className={styles.tiles} style={{ gridTemplateColumns: `repeat(${columns}, 1fr)`, height }}>
      {begin > 0 && <span style={{ gridColumn: `span ${begin}` }} />}
      {items.map((message) => (
        <MediaTile
          key={`${message.chatId}:${message.id}`}
          message={message}
          isResting={isResting}
          onOpen={onOpen}
        />
      ))}
    </div>
  );
}
