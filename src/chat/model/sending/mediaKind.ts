import type { ComposerLocalMediaKind } from "../records/MediaSendResult.ts";

const photos = new Set(["png", "jpg", "jpeg", "webp", "avif", "heic", "heif", "bmp", "tif", "tiff"]);
const videos = new Set(["mp4", "mov", "m4v", "webm", "mkv"]);

/** How a file is sent, by the end of its name. */
export function mediaKind(name: string, isPhotoOtherwise = false): ComposerLocalMediaKind {
  const extension = /\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? "";
  if (extension === "gif") return "animation";
  if (videos.has(extension)) return "video";
  return photos.has(extension) || isPhotoOtherwise ? "photo" : "document";
}
