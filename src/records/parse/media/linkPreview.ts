import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { MessageLinkPreview } from "../../MessageLinkPreview.ts";
import { type MediaAttachment, noMedia } from "../../MessageMedia.ts";
import { readText, readType } from "../readText.ts";
import { textEntities } from "../text/textEntities.ts";
import { thumbnailRef } from "./fileRef.ts";
import { animationAttachment, videoAttachment } from "./mediaAttachment.ts";
import { photoAttachment } from "./photoAttachment.ts";

/** Absent when there would be nothing to show beside the address. */
export function linkPreview(preview: TdObject | undefined): MessageLinkPreview | undefined {
  if (!preview) return undefined;
  const type = TdJson.obj(preview, "type");
  const description = TdJson.obj(preview, "description");
  const media = linkPreviewMedia(type);
  const result: MessageLinkPreview = {
    url: readText(preview, "url") ?? "",
    displayUrl: readText(preview, "display_url") ?? "",
    siteName: readText(preview, "site_name") ?? "",
    title: readText(preview, "title") ?? "",
    description: readText(description, "text") ?? "",
    descriptionEntities: textEntities(description),
    image: media.image,
    imageWidth: media.imageWidth,
    imageHeight: media.imageHeight,
    video: media.video,
    showLargeMedia: TdJson.boolean(preview, "show_large_media") ?? false,
    showMediaAboveDescription: TdJson.boolean(preview, "show_media_above_description") ?? false,
    showAboveText: TdJson.boolean(preview, "show_above_text") ?? false,
    type: readType(type) ?? "",
  };
  return MessageLinkPreview.hasText(result) || result.image || result.video ? result : undefined;
}

export function linkPreviewMedia(type: TdObject | undefined): MediaAttachment {
  if (!type) return noMedia;
  switch (readType(type)) {
    case "linkPreviewTypeArticle":
    case "linkPreviewTypePhoto":
      return photoAttachment(TdJson.obj(type, "photo"));
    case "linkPreviewTypeVideo":
    case "linkPreviewTypeEmbeddedVideoPlayer":
    case "linkPreviewTypeExternalVideo":
      return withPicture(videoAttachment(TdJson.obj(type, "video"), type), type);
    case "linkPreviewTypeAnimation":
    case "linkPreviewTypeEmbeddedAnimationPlayer":
      return withPicture(animationAttachment(TdJson.obj(type, "animation"), type), type);
    case "linkPreviewTypeAlbum":
      return firstAlbumMedia(type);
    case "linkPreviewTypeBackground":
    case "linkPreviewTypeTheme":
      return backdropMedia(type);
    case "linkPreviewTypeDocument":
      return onlyImage(TdJson.obj(type, "document"), "thumbnail");
    case "linkPreviewTypeAudio":
    case "linkPreviewTypeEmbeddedAudioPlayer":
    case "linkPreviewTypeExternalAudio":
      return withPicture(onlyImage(TdJson.obj(type, "audio"), "album_cover_thumbnail"), type);
    default:
      return noMedia;
  }
}

/** Players of other sites often come with no more than a photo, beside the media that is missing. */
function withPicture(media: MediaAttachment, type: TdObject): MediaAttachment {
  if (media.image) return media;
  const { image, imageWidth, imageHeight } = photoAttachment(
    TdJson.obj(type, "thumbnail") ?? TdJson.obj(type, "cover"),
  );
  return {
    ...media,
    image,
    imageWidth: media.imageWidth || imageWidth,
    imageHeight: media.imageHeight || imageHeight,
  };
}

/** Older versions of TDLib give a photo in place of the document. */
function backdropMedia(type: TdObject): MediaAttachment {
  const document = TdJson.obj(type, "document") ?? TdJson.objects(type, "documents")?.[0];
  return document ? onlyImage(document, "thumbnail") : photoAttachment(TdJson.obj(type, "photo"));
}

function firstAlbumMedia(album: TdObject): MediaAttachment {
  for (const element of TdJson.objects(album, "media") ?? []) {
    const media = albumMedia(element);
    if (media.image || media.video) return media;
  }
  return noMedia;
}

function albumMedia(element: TdObject): MediaAttachment {
  switch (readType(element)) {
    case "linkPreviewAlbumMediaPhoto":
      return photoAttachment(TdJson.obj(element, "photo"));
    case "linkPreviewAlbumMediaVideo":
      return videoAttachment(TdJson.obj(element, "video"), element);
    default:
      return noMedia;
  }
}

function onlyImage(media: TdObject | undefined, thumbnailKey: string): MediaAttachment {
  return { image: media && thumbnailRef(media, thumbnailKey), isAnimatedEmoji: false };
}
