/*
 * Turns TDLib's sticker objects into flat items for the stores, dropping those without a file and
 * filling gaps with defaults, such as 512 for a missing side.
 */
import type { sticker } from "../../../protocol/generated/td.ts";
import { fileRef, thumbnailRef } from "../../records/parse/media/fileRef.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { StickerItem } from "./StickerItem.ts";

const defaultSide = 512;

/** TDLib's "sticker" objects; those without a file are left out. */
export function parseStickers(stickers: readonly sticker[] | undefined): StickerItem[] {
  return (stickers ?? []).flatMap((sticker) => parseSticker(sticker) ?? []);
}

function parseSticker(sticker: sticker): StickerItem | undefined {
  const file = TdJson.obj(sticker, "sticker");
  // Without a file reference there is nothing to show, so the caller's flatMap drops the
  // undefined.
  const ownFile = fileRef(file);
  if (!file || !ownFile) return undefined;
  const format = TdJson.obj(sticker, "format")?.["@type"];
  const isTgs = format === "stickerFormatTgs";
  const isWebm = format === "stickerFormatWebm";
  // A still sticker without a thumbnail serves as its own; a vector or video one gets undefined,
  // since its file is no plain picture.
  return {
    fileId: ownFile.id,
    remoteId: TdJson.str(TdJson.obj(file, "remote"), "id"),
    width: TdJson.integer(sticker, "width") ?? defaultSide,
    height: TdJson.integer(sticker, "height") ?? defaultSide,
    emoji: TdJson.str(sticker, "emoji") ?? "",
    isTgs,
    isWebm,
    thumbnail: thumbnailRef(TdJson.obj(sticker, "thumbnail")) ?? (isTgs || isWebm ? undefined : ownFile),
    customEmojiId: TdJson.int64(TdJson.obj(sticker, "full_type"), "custom_emoji_id") ?? 0n,
  };
}
