import type * as td from "../../../../protocol/generated/td.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { type MediaAttachment, type MessageMusic, noMedia } from "../../MessageMedia.ts";
import { cleanString, readName, readText, readType } from "../readText.ts";
import { decodeMiniThumb, fileRef, miniThumbOf, thumbnailRef } from "./fileRef.ts";
import { photoAttachment } from "./photoAttachment.ts";

/** What of a file's length and size TDLib tells. */
type Playable = { readonly duration: number; readonly width: number; readonly height: number };

export function mediaAttachment(content: td.MessageContent | undefined): MediaAttachment {
  switch (content?.["@type"]) {
    case "messagePhoto":
      return photoAttachment(TdJson.obj(content, "photo"));
    case "messageSticker":
      return stickerAttachment(TdJson.obj(content, "sticker"), false);
    case "messageAnimatedEmoji":
      return stickerAttachment(TdJson.obj(TdJson.obj(content, "animated_emoji"), "sticker"), true);
    case "messageAnimation":
      return animationAttachment(TdJson.obj(content, "animation"));
    case "messageVideo":
      return videoAttachment(TdJson.obj(content, "video"));
    case "messageAudio":
      return { music: music(TdJson.obj(content, "audio")), isAnimatedEmoji: false };
    case "messageDocument":
      return documentAttachment(TdJson.obj(content, "document"));
    default:
      return noMedia;
  }
}

/** `fallback` gives the size and duration that the video itself lacks. */
export function videoAttachment(
  video: td.video | td.storyVideo | undefined,
  fallback?: Playable,
): MediaAttachment {
  return {
    image: thumbnailRef(TdJson.obj(video, "thumbnail"), miniThumbOf(video)),
    video: fileRef(TdJson.obj(video, "video")),
    ...playableSize(video, fallback),
  };
}

export function animationAttachment(
  animation: td.animation | undefined,
  fallback?: Playable,
): MediaAttachment {
  const miniThumb = miniThumbOf(animation);
  const file = fileRef(TdJson.obj(animation, "animation"), { miniThumb });
  const isPicture = readText(animation, "mime_type")?.startsWith("image/");
  return {
    image: previewRef(TdJson.obj(animation, "thumbnail"), miniThumb) ?? (isPicture ? file : undefined),
    video: file,
    ...playableSize(animation, fallback),
  };
}

function playableSize(media: Playable | undefined, fallback: Playable | undefined): MediaAttachment {
  const read = (key: keyof Playable) => TdJson.integer(media, key) ?? TdJson.integer(fallback, key);
  return {
    videoDuration: read("duration"),
    imageWidth: read("width"),
    imageHeight: read("height"),
    isAnimatedEmoji: false,
  };
}

function stickerAttachment(sticker: td.sticker | undefined, isAnimatedEmoji: boolean): MediaAttachment {
  const preview = thumbnailRef(TdJson.obj(sticker, "thumbnail"));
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
    // TDLib gives 0 for a sticker without a set.
    stickerSetId: TdJson.int64(sticker, "set_id") || undefined,
    isAnimatedEmoji,
  };
}

export function music(audio: td.audio | undefined): MessageMusic {
  const miniThumb = decodeMiniThumb(TdJson.obj(audio, "album_cover_minithumbnail"));
  return {
    title:
      cleanString(readName(audio, "title")) ??
      cleanString(readName(audio, "file_name")) ??
      AppStrings.t("profileDetailMusic"),
    performer: cleanString(readName(audio, "performer")),
    cover: thumbnailRef(TdJson.obj(audio, "album_cover_thumbnail"), miniThumb),
    file: fileRef(TdJson.obj(audio, "audio")),
    duration: TdJson.integer(audio, "duration") ?? 0,
  };
}

function documentAttachment(document: td.document | undefined): MediaAttachment {
  // TDLib writes an unknown name as an empty text.
  const fileName = readName(document, "file_name") || telegramText("topicPostContentFile");
  const miniThumb = miniThumbOf(document);
  const file = TdJson.obj(document, "document");
  return {
    image: previewRef(TdJson.obj(document, "thumbnail"), miniThumb),
    document: {
      fileName,
      size: TdJson.integer(file, "size") ?? 0,
      file: fileRef(file),
      isDownloaded: TdJson.boolean(TdJson.obj(file, "local"), "is_downloading_completed") ?? false,
    },
    isAnimatedEmoji: false,
  };
}

/** What shows before anybody asked for the file itself. */
function previewRef(thumbnail: td.thumbnail | undefined, miniThumb: string | undefined) {
  return thumbnailRef(thumbnail, miniThumb) ?? (miniThumb === undefined ? undefined : { id: 0, miniThumb });
}
