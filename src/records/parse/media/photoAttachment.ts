import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MediaAttachment } from "../../MessageMedia.ts";
import { noMedia } from "../../MessageMedia.ts";
import { fileRef, miniThumbOf } from "./fileRef.ts";

/** A preview needs no longer side than this. */
const previewSide = 640;
/** As wide as a message, on a screen with two pixels for one. */
const messageSide = 680;

/** A photo, or one of the photos of a profile. */
export function photoAttachment(
  photo: Pick<td.photo, "minithumbnail" | "sizes"> | undefined,
): MediaAttachment {
  const all = TdJson.objects(photo, "sizes");
  if (!all?.length) return noMedia;
  // Beside Telegram's versions of a photo that was sent stands the file it was sent from, which may be gone.
  const given = all.filter((size) => isLocal(size, "can_be_downloaded"));
  const sizes = given.length > 0 ? given : all;

  const miniThumb = miniThumbOf(photo);
  const best = bestPhotoSize(sizes);
  const preview = photoThumbnailSize(sizes, best);
  const thumbnail = fileRef(TdJson.obj(preview, "photo"), { miniThumb });
  const image = fileRef(TdJson.obj(best, "photo"), { miniThumb, thumbnail });
  const mediumId = isLocal(best, "is_downloading_completed") ? undefined : fileId(mediumPhotoSize(sizes));
  return {
    image: image && mediumId && mediumId !== image.id ? { ...image, mediumId } : image,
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
  return others.findLast((size) => longerSide(size) <= previewSide) ?? others[0];
}

/** The smallest that fills a message. */
function mediumPhotoSize(sizes: readonly td.photoSize[]): td.photoSize | undefined {
  return sizes.filter((size) => longerSide(size) >= messageSide).sort((a, b) => area(a) - area(b))[0];
}

function fileId(size: td.photoSize | undefined): number | undefined {
  return TdJson.integer(TdJson.obj(size, "photo"), "id");
}

function isLocal(size: td.photoSize, fact: "can_be_downloaded" | "is_downloading_completed"): boolean {
  return TdJson.boolean(TdJson.obj(TdJson.obj(size, "photo"), "local"), fact) ?? false;
}

function side(size: td.photoSize, key: "width" | "height"): number {
  return TdJson.integer(size, key) ?? 0;
}

function longerSide(size: td.photoSize): number {
  return Math.max(side(size, "width"), side(size, "height"));
}

function area(size: td.photoSize): number {
  return side(size, "width") * side(size, "height");
}
