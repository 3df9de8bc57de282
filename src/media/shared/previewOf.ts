import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";

/** A picture for a small view: ten thousand photos are looked through without loading them whole. */
export function previewOf({ image }: ChatMessage): TdFileRef | undefined {
  return image?.thumbnail ? { ...image.thumbnail, miniThumb: image.miniThumb } : image;
}
