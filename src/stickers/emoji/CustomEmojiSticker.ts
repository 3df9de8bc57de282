import { fileRef, thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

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
export function parseCustomEmoji(sticker: TdObject): [bigint, CustomEmojiSticker] | undefined {
  const fullType = TdJson.obj(sticker, "full_type");
  const id = fullType && TdJson.int64(fullType, "custom_emoji_id");
  if (!fullType || id === undefined) return undefined;
  const format = TdJson.type(TdJson.obj(sticker, "format"));
  const emoji = {
    sticker: fileRef(TdJson.obj(sticker, "sticker")),
    thumbnail: thumbnailRef(sticker, "thumbnail"),
    isTgs: format === "stickerFormatTgs",
    isWebm: format === "stickerFormatWebm",
    needsRepainting: TdJson.boolean(fullType, "needs_repainting") ?? false,
  };
  return [id, emoji];
}
