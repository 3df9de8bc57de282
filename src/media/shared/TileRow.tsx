import { useEffect, useState } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MediaTile } from "./MediaTile.tsx";
import styles from "./SharedMediaView.module.css";

const restMs = 120;

interface TileRowProps {
  items: readonly ChatMessage[];
  columns: number;
  height: number;
  /** The list was being scrolled when the row came. */
  isPassing: boolean;
  onOpen: (message: ChatMessage, tile: Element | null) => void;
}

/** Rows that fly past only show the tiny pictures that came with their messages: they load nothing. */
export function TileRow({ items, columns, height, isPassing, onOpen }: TileRowProps) {
  const [isResting, setResting] = useState(!isPassing);
  useEffect(() => {
    if (isResting) return;
    const timer = setTimeout(() => setResting(true), restMs);
    return () => clearTimeout(timer);
  }, [isResting]);
  return (
    <div className={styles.tiles} style={{ gridTemplateColumns: `repeat(${columns}, 1fr)`, height }}>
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
