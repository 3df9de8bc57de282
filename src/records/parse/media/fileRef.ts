/*
 * Builds references to TDLib files, with an optional tiny inline picture and a thumbnail to show
 * before the file itself. The other parsers get their pictures through it; a file without an id
 * yields no reference.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdFileRef } from "../../TdFileRef.ts";
import { readText } from "../readText.ts";

interface Preview {
  readonly miniThumb?: string;
  readonly thumbnail?: TdFileRef;
}

export function fileRef(file: td.file | undefined, preview: Preview = {}): TdFileRef | undefined {
  const id = TdJson.integer(file, "id");
  if (id === undefined) return undefined;
  const { miniThumb, thumbnail } = preview;
  // A thumbnail that is the same file would be no preview, so it is left out.
  return { id, miniThumb, thumbnail: thumbnail?.id === id ? undefined : thumbnail };
}

export function thumbnailRef(thumbnail: td.thumbnail | undefined, miniThumb?: string): TdFileRef | undefined {
  return fileRef(TdJson.obj(thumbnail, "file"), { miniThumb });
}

const base64 = /^[A-Za-z0-9+/]+={0,2}$/;

/** The picture inside a TDLib `minithumbnail`, as Base64 text. */
export function decodeMiniThumb(minithumbnail: td.minithumbnail | undefined): string | undefined {
  const data = readText(minithumbnail, "data");
  // The pattern alone would let a wrong length pass, so that is checked too: 8 characters are
  // fine, 6 without padding give undefined.
  return data !== undefined && data.length % 4 === 0 && base64.test(data) ? data : undefined;
}

export function miniThumbOf(
  media: { readonly minithumbnail?: td.minithumbnail } | undefined,
): string | undefined {
  return decodeMiniThumb(TdJson.obj(media, "minithumbnail"));
}

/** The small picture of a chat or user. */
export function smallPhoto(photo: td.chatPhotoInfo | td.profilePhoto | undefined): TdFileRef | undefined {
  return fileRef(TdJson.obj(photo, "small"), { miniThumb: miniThumbOf(photo) });
}
