import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { MediaAttachment } from "../../MessageMedia.ts";
import { noMedia } from "../../MessageMedia.ts";
import { fileRef, miniThumbOf } from "./fileRef.ts";

/** A preview needs no longer side than this. */
const previewSide = 640;

export function photoAttachment(photo: TdObject | undefined): MediaAttachment {
  const sizes = photo && TdJson.objects(photo, "sizes");
  if (!photo || !sizes?.length) return noMedia;

  const miniThumb = miniThumbOf(photo);
  const best = bestPhotoSize(sizes);
  const preview = photoThumbnailSize(sizes, best);
  const thumbnail = preview && fileRef(TdJson.obj(preview, "photo"), { miniThumb });
  return {
    image: fileRef(TdJson.obj(best, "photo"), { miniThumb, thumbnail }),
    imageWidth: TdJson.integer(best, "width"),
    imageHeight: TdJson.integer(best, "height"),
    isAnimatedEmoji: false,
  };
}

/** The largest size; the first of equal ones. */
export function bestPhotoSize(sizes: readonly TdObject[]): TdObject {
  return sizes.reduce((best, size) => (area(size) > area(best) ? size : best));
}

/** The largest other size that is small enough for a preview, else the smallest other one. */
export function photoThumbnailSize(sizes: readonly TdObject[], best: TdObject): TdObject | undefined {
  const bestId = fileId(best);
  const others = sizes
    .filter((size) => fileId(size) !== undefined && fileId(size) !== bestId)
    .sort((a, b) => area(a) - area(b));
  return (
    others.findLast((size) => Math.max(side(size, "width"), side(size, "height")) <= previewSide) ?? others[0]
  );
}

function fileId(size: TdObject): number | undefined {
  const file = TdJson.obj(size, "photo");
  return file && TdJson.integer(file, "id");
}

function side(size: TdObject, key: "width" | "height"): number {
  return TdJson.integer(size, key) ?? 0;
}

function area(size: TdObject): number {
  return side(size, "width") * side(size, "height");
}
