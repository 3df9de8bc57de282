import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import { AlbumTileView } from "./AlbumTileView.tsx";
import type { AlbumTile } from "./buildTelegramMediaAlbumLayout.ts";

interface AlbumTilesProps {
  messages: readonly ChatMessage[];
  /** For the first messages; the last tile says how many more there are. */
  tiles: readonly AlbumTile[];
  interactions: BubbleInteractions;
}

export function AlbumTiles({ messages, tiles, interactions }: AlbumTilesProps) {
  return tiles.map((tile, index) => (
    <AlbumTileView
      // The same while its message gets other ids.
      key={index}
      message={messages[index]!}
      tile={tile}
      number={index + 1}
      hiddenCount={index === tiles.length - 1 ? messages.length - tiles.length : 0}
      interactions={interactions}
    />
  ));
}
