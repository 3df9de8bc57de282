import { useLayoutEffect, useRef } from "react";
import { LazyRows } from "../../components/rows/LazyRows.tsx";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { showPhotos } from "../images/showPhotos.ts";
import { TileRow } from "./TileRow.tsx";
import { useMediaActions, useSharedMedia } from "./useMediaActions.ts";

const gap = 2;

interface MediaGridProps {
  scroller: HTMLElement;
  /** In layout pixels. */
  width: number;
  items: readonly ChatMessage[];
  label: string;
  onNearEnd: () => void;
  loaded: unknown;
}

/** Photos and videos in square tiles. */
export function MediaGrid({ scroller, width, items, label, onNearEnd, loaded }: MediaGridProps) {
  const media = useSharedMedia();
  const { td } = useAccount();
  const { playVideo } = useMediaActions();
  const columns = columnsFor(width);
  const rowHeight = (width - gap) / columns;

  // Whoever turns the device goes on with the same pictures.
  const last = useRef({ columns, rowHeight });
  useLayoutEffect(() => {
    const before = last.current;
    last.current = { columns, rowHeight };
    const first = Math.floor(scroller.scrollTop / before.rowHeight) * before.columns;
    if (first > 0 && before.rowHeight !== rowHeight)
      scroller.scrollTop = Math.floor(first / columns) * rowHeight;
  }, [scroller, columns, rowHeight]);

  const open = (message: ChatMessage, tile: Element | null) => {
    if (message.video) {
      playVideo(message);
      return;
    }
    // More may have come since the tile was drawn.
    void showPhotos(td, message, media.items, tile);
  };
  return (
    <LazyRows
      scroller={scroller}
      label={label}
      count={Math.ceil(items.length / columns)}
      rowHeight={rowHeight}
      keyAt={(row) => row}
      onNearEnd={onNearEnd}
      loaded={loaded}
    >
      {(row, isScrolling) => (
        <TileRow
          items={items.slice(row * columns, (row + 1) * columns)}
          columns={columns}
          height={rowHeight}
          isPassing={isScrolling}
          onOpen={open}
        />
      )}
    </LazyRows>
  );
}

function columnsFor(width: number): number {
  return Math.min(10, Math.max(4, Math.floor(width / 110)));
}
