import type { sticker } from "../../../protocol/generated/td.ts";
import { fileRef, thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { TdJson } from "../../tdlib/TdJson.ts";

/** How a custom emoji is drawn. */
export interface CustomEmojiSticker {
  readonly sticker?: TdFileRef;
  readonly thumbnail?: TdFileRef;
  readonly isTgs: boolean;
  readonly isWebm: boolean;
  /** It takes the colour of the text around it. */
  readonly needsRepainting: boolean;
}

/** Undefined for a sticker that is no custom emoji. */
export function parseCustomEmoji(sticker: sticker): [bigint, CustomEmojiSticker] | undefined {
  const id = TdJson.int64(sticker.full_type, "custom_emoji_id");
  if (id === undefined) return undefined;
  const format = sticker.format["@type"];
  const emoji = {
    sticker: fileRef(sticker.sticker),
    thumbnail: thumbnailRef(sticker.thumbnail),
    isTgs: format === "stickerFormatTgs",
    isWebm: format === "stickerFormatWebm",
    needsRepainting: TdJson.boolean(sticker.full_type, "needs_repainting") ?? false,
  };
  return [id, emoji];
}
