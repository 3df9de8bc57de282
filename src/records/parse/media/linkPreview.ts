/*
 * Turns a TDLib link preview into texts plus at most one picture and one video. The type of the
 * preview decides where the media is looked for; the photo, video and animation parsers do the
 * reading, and a separate photo fills in when they find no picture. Types without a case here have
 * no media, and a preview with neither text nor media is dropped as a whole.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { MessageLinkPreview } from "../../MessageLinkPreview.ts";
import { type MediaAttachment, noMedia } from "../../MessageMedia.ts";
import { readName, readText, readType } from "../readText.ts";
import { textEntities } from "../text/textEntities.ts";
import { thumbnailRef } from "./fileRef.ts";
import { animationAttachment, videoAttachment } from "./mediaAttachment.ts";
import { photoAttachment } from "./photoAttachment.ts";

/** Absent when there would be nothing to show beside the address. */
export function linkPreview(preview: td.linkPreview | undefined): MessageLinkPreview | undefined {
  if (!preview) return undefined;
  const type = TdJson.obj(preview, "type");
  const description = TdJson.obj(preview, "description");
  // Media is read before the result is built, because the check at the end needs both to decide
  // whether there is anything to show.
  const media = linkPreviewMedia(type);
  const result: MessageLinkPreview = {
    url: readText(preview, "url") ?? "",
    displayUrl: readName(preview, "display_url") ?? "",
    siteName: readName(preview, "site_name") ?? "",
    title: readName(preview, "title") ?? "",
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
  // With just a url the result is undefined; a site name, a picture or a video is enough to keep
  // it.
  return MessageLinkPreview.hasText(result) || result.image || result.video ? result : undefined;
}

export function linkPreviewMedia(type: td.LinkPreviewType | undefined): MediaAttachment {
  switch (type?.["@type"]) {
    case "linkPreviewTypeArticle":
    case "linkPreviewTypePhoto":
      return photoAttachment(TdJson.obj(type, "photo"));
    case "linkPreviewTypeVideo":
      // The cover is used when the video brings no thumbnail of its own.
      return withPicture(videoAttachment(TdJson.obj(type, "video")), TdJson.obj(type, "cover"));
    case "linkPreviewTypeEmbeddedVideoPlayer":
      // The player has its own width and height and is passed along for them, so a missing video
      // still gets the player's 640 and not the 320 of its thumbnail.
      return withPicture(videoAttachment(TdJson.obj(type, "video"), type), TdJson.obj(type, "thumbnail"));
    case "linkPreviewTypeAnimation":
      return animationAttachment(TdJson.obj(type, "animation"));
    case "linkPreviewTypeEmbeddedAnimationPlayer":
      return withPicture(
        animationAttachment(TdJson.obj(type, "animation"), type),
        TdJson.obj(type, "thumbnail"),
      );
    case "linkPreviewTypeAlbum":
      return firstAlbumMedia(type);
    case "linkPreviewTypeBackground":
    case "linkPreviewTypeDocument":
      return documentImage(TdJson.obj(type, "document"));
    case "linkPreviewTypeTheme":
      // A theme can list several documents; the first one alone is asked for a picture, even if it
      // has none.
      return documentImage(TdJson.objects(type, "documents")?.[0]);
    case "linkPreviewTypeAudio":
      return coverImage(TdJson.obj(type, "audio"));
    case "linkPreviewTypeEmbeddedAudioPlayer":
      return withPicture(coverImage(TdJson.obj(type, "audio")), TdJson.obj(type, "thumbnail"));
    default:
      return noMedia;
  }
}

/** Players of other sites often come with no more than a photo, beside the media that is missing. */
function withPicture(media: MediaAttachment, photo: td.photo | undefined): MediaAttachment {
  // A picture that is already there stays with its own measures, and the photo isn't looked at.
  if (media.image) return media;
  const { image, imageWidth, imageHeight } = photoAttachment(photo);
  // The spread keeps a video found before. The measures fall back on the photo's when they are
  // missing or 0, each on its own: a player with a width but no height takes just the height from
  // the photo.
  return {
    ...media,
    image,
    imageWidth: media.imageWidth || imageWidth,
    imageHeight: media.imageHeight || imageHeight,
  };
}

function firstAlbumMedia(album: td.linkPreviewTypeAlbum): MediaAttachment {
  for (const element of TdJson.objects(album, "media") ?? []) {
    const media = albumMedia(element);
    // A video without a picture is usable too. An element with neither, such as a photo without
    // sizes, is passed over, and what follows the first hit is ignored.
    if (media.image || media.video) return media;
  }
  return noMedia;
}

function albumMedia(element: td.LinkPreviewAlbumMedia): MediaAttachment {
  switch (element["@type"]) {
    case "linkPreviewAlbumMediaPhoto":
      return photoAttachment(TdJson.obj(element, "photo"));
    case "linkPreviewAlbumMediaVideo":
      return videoAttachment(TdJson.obj(element, "video"));
    // Other kinds of element count as empty, so the search goes on to the next.
    default:
      return noMedia;
  }
}

function documentImage(document: td.document | undefined): MediaAttachment {
  // Just the thumbnail is taken; the document itself isn't part of the result, and no width or
  // height is given.
  return { image: thumbnailRef(TdJson.obj(document, "thumbnail")), isAnimatedEmoji: false };
}

function coverImage(audio: td.audio | undefined): MediaAttachment {
  // Likewise the album cover alone. When an embedded player has no audio there is no picture here,
  // and its caller turns to the thumbnail photo.
  return { image: thumbnailRef(TdJson.obj(audio, "album_cover_thumbnail")), isAnimatedEmoji: false };
}
