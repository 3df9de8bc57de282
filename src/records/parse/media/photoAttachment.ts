import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MediaAttachment } from "../../MessageMedia.ts";
import { noMedia } from "../../MessageMedia.ts";
import { fileRef, miniThumbOf } from "./fileRef.ts";

/** A preview needs no longer side than this. */
const previewSide = 640;

/** A photo, or one of the photos of a profile. */
export function photoAttachment(
  photo: Pick<td.photo, "minithumbnail" | "sizes"> | undefined,
): MediaAttachment {
  const sizes = TdJson.objects(photo, "sizes");
  if (!sizes?.length) return noMedia;

  const miniThumb = miniThumbOf(photo);
  const best = bestPhotoSize(sizes);
  const preview = photoThumbnailSize(sizes, best);
  const thumbnail = fileRef(TdJson.obj(preview, "photo"), { miniThumb });
  return {
    image: fileRef(TdJson.obj(best, "photo"), { miniThumb, thumbnail }),
    imageWidth: TdJson.integer(best, "width"),
    imageHeight: TdJson.integer(best, "height"),
    isAnimatedEmoji: false,
  };
}

/** The largest size; the first of equal ones. */
export function bestPhotoSize(sizes: readonly td.photoSize[]): td.photoSize {
  return sizes.reduce((best, size) => (area(size) > area(best) ? size : best));
}

/** The largest other size that is small enough for a preview, else the smallest other one. */
export function photoThumbnailSize(
  sizes: readonly td.photoSize[],
  best: td.photoSize,
): td.photoSize | undefined {
  const bestId = fileId(best);
  const others = sizes
    .filter((size) => fileId(size) !== undefined && fileId(size) !== bestId)
    .sort((a, b) => area(a) - area(b));
  return (
    others.findLast((size) => Math.max(side(size, "width"), side(size, "height")) <= previewSide) ?? others[0]
  );
}

function fileId(size: td.photoSize): number | undefined {
  return TdJson.integer(TdJson.obj(size, "photo"), "id");
}

function side(size: td.photoSize, key: "width" | "height"): number {
  return TdJson.integer(size, key) ?? 0;
}

function area(size: td.photoSize): number {
  return side(size, "width") * side(size, "height");
}
