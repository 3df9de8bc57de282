import { LazyRows } from "../../components/rows/LazyRows.tsx";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { showPhotos } from "../images/showPhotos.tsx";
import { TileRow } from "./TileRow.tsx";
import { useGridPlaces } from "./useGridPlaces.ts";
import { useMediaActions, useSharedMedia } from "./useMediaActions.ts";

const gap = 2;

interface MediaGridProps {
  scroller: HTMLElement;
  /** In layout pixels. */
  width: number;
  items: readonly ChatMessage[];
  /** What they were found by. */
  search: unknown;
  label: string;
  onNearEnd: () => void;
  loaded: unknown;
}

/** Photos and videos in square tiles. */
export function MediaGrid({ scroller, width, items, search, label, onNearEnd, loaded }: MediaGridProps) {
  const media = useSharedMedia();
  const { td } = useAccount();
  const { playVideo } = useMediaActions();
  const columns = columnsFor(width);
  const rowHeight = (width - gap) / columns;

  const start = useGridPlaces({ scroller, items, columns, rowHeight, search });
  const firstRow = Math.floor(start / columns);
  const placeOf = (row: number) => (firstRow + row) * columns - start;

  const open = (message: ChatMessage, tile: Element | null) => {
    if (message.video) {
      playVideo(message);
      return;
    }
    void showPhotos(td, message, media, tile);
  };
  return (
    <LazyRows
      scroller={scroller}
      label={label}
      count={Math.ceil((start + items.length) / columns) - firstRow}
      rowHeight={rowHeight}
      keyAt={(row) => firstRow + row}
      onNearEnd={onNearEnd}
      loaded={loaded}
    >
      {(row, isScrolling) => (
        <TileRow
          items={items.slice(Math.max(0, placeOf(row)), placeOf(row + 1))}
          columns={columns}
          begin={Math.max(0, -placeOf(row))}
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
