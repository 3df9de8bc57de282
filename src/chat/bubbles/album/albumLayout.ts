import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { hasCaption } from "../hasCaption.ts";
import { chatMediaMaxHeight, chatMediaMaxWidth } from "../mediaSizes.ts";
import { isFileAlbum } from "./albumMessages.ts";
import { buildTelegramMediaAlbumLayout, type MediaAlbumLayout } from "./buildTelegramMediaAlbumLayout.ts";

/** Around the tiles on each side. */
export const albumInset = 4;

/** The tiles of an album in a row of this width. */
export function albumLayout(messages: readonly ChatMessage[], rowWidth: number): MediaAlbumLayout {
  const width = chatMediaMaxWidth(rowWidth);
  const items = messages.map(({ imageWidth, imageHeight }) => ({ width: imageWidth, height: imageHeight }));
  return buildTelegramMediaAlbumLayout(items, {
    width: width - 2 * albumInset,
    minRowHeight: 82,
    maxRowHeight: 230,
    maxSingleHeight: chatMediaMaxHeight(width),
    gap: 4,
  });
}

/** About how high an album is, for rows that weren't drawn yet. */
export function estimatedAlbumHeight(messages: readonly ChatMessage[], rowWidth: number): number {
  const captions = 38 * messages.filter(hasCaption).length;
  if (isFileAlbum(messages)) return 64 * messages.length + captions + 24;
  return albumLayout(messages, rowWidth).height + captions + 16;
}
