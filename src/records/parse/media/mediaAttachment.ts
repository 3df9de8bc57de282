import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { type MediaAttachment, type MessageMusic, noMedia } from "../../MessageMedia.ts";
import { cleanString, readText, readType } from "../readText.ts";
import { decodeMiniThumb, fileRef, miniThumbOf, thumbnailRef } from "./fileRef.ts";
import { photoAttachment } from "./photoAttachment.ts";

export function mediaAttachment(content: TdObject | undefined): MediaAttachment {
  if (!content) return noMedia;
  const media = (key: string): TdObject => TdJson.obj(content, key) ?? {};
  switch (readType(content)) {
    case "messagePhoto":
      return photoAttachment(TdJson.obj(content, "photo"));
    case "messageSticker":
      return stickerAttachment(media("sticker"), false);
    case "messageAnimatedEmoji":
      return stickerAttachment(TdJson.obj(media("animated_emoji"), "sticker") ?? {}, true);
    case "messageAnimation":
      return animationAttachment(media("animation"));
    case "messageVideo":
      return videoAttachment(media("video"));
    case "messageAudio":
      return { music: music(media("audio")), isAnimatedEmoji: false };
    case "messageDocument":
      return documentAttachment(media("document"));
    default:
      return noMedia;
  }
}

/** `fallback` gives the size and duration that the video itself lacks. */
export function videoAttachment(video: TdObject | undefined, fallback: TdObject = {}): MediaAttachment {
  return {
    image: video && thumbnailRef(video, "thumbnail", miniThumbOf(video)),
    video: video && fileRef(TdJson.obj(video, "video")),
    ...playableSize(video, fallback),
  };
}

export function animationAttachment(
  animation: TdObject | undefined,
  fallback: TdObject = {},
): MediaAttachment {
  const miniThumb = animation && miniThumbOf(animation);
  const file = animation && fileRef(TdJson.obj(animation, "animation"), { miniThumb });
  return {
    image: (animation && thumbnailRef(animation, "thumbnail", miniThumb)) ?? file,
    video: file,
    ...playableSize(animation, fallback),
  };
}

function playableSize(media: TdObject | undefined, fallback: TdObject): MediaAttachment {
  const read = (key: string) => (media && TdJson.integer(media, key)) ?? TdJson.integer(fallback, key);
  return {
    videoDuration: read("duration"),
    imageWidth: read("width"),
    imageHeight: read("height"),
    isAnimatedEmoji: false,
  };
}

function stickerAttachment(sticker: TdObject, isAnimatedEmoji: boolean): MediaAttachment {
  const preview = thumbnailRef(sticker, "thumbnail");
  const file = fileRef(TdJson.obj(sticker, "sticker"));
  const format = readType(TdJson.obj(sticker, "format"));
  const isVector = format === "stickerFormatTgs";
  const isVideo = format === "stickerFormatWebm";
  return {
    image: isVector || isVideo ? preview : (file ?? preview),
    imageWidth: TdJson.integer(sticker, "width"),
    imageHeight: TdJson.integer(sticker, "height"),
    animatedSticker: isVector ? file : undefined,
    videoSticker: isVideo ? file : undefined,
    stickerFileId: file?.id,
    stickerSetId: TdJson.int64(sticker, "set_id"),
    isAnimatedEmoji,
  };
}

function music(audio: TdObject): MessageMusic {
  const miniThumb = decodeMiniThumb(TdJson.obj(audio, "album_cover_minithumbnail"));
  return {
    title:
      cleanString(readText(audio, "title")) ??
      cleanString(readText(audio, "file_name")) ??
      AppStrings.t("profileDetailMusic"),
    performer: cleanString(readText(audio, "performer")),
    cover: thumbnailRef(audio, "album_cover_thumbnail", miniThumb),
    file: fileRef(TdJson.obj(audio, "audio")),
    duration: TdJson.integer(audio, "duration") ?? 0,
  };
}

function documentAttachment(document: TdObject): MediaAttachment {
  // TDLib writes an unknown name as an empty text.
  const fileName = readText(document, "file_name") || telegramText("topicPostContentFile");
  const miniThumb = miniThumbOf(document);
  const file = TdJson.obj(document, "document");
  const local = file && TdJson.obj(file, "local");
  return {
    image:
      thumbnailRef(document, "thumbnail", miniThumb) ??
      (miniThumb !== undefined ? { id: 0, miniThumb } : isPicture(fileName) ? fileRef(file) : undefined),
    document: {
      fileName,
      size: (file && TdJson.integer(file, "size")) ?? 0,
      file: fileRef(file),
      isDownloaded: (local && TdJson.boolean(local, "is_downloading_completed")) ?? false,
    },
    isAnimatedEmoji: false,
  };
}

function isPicture(fileName: string): boolean {
  return /\.(png|jpe?g|webp|gif|hei[cf]|bmp)$/i.test(fileName);
}
