import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { TdFileRef } from "../../TdFileRef.ts";
import { readText } from "../readText.ts";

interface Preview {
  readonly miniThumb?: string;
  readonly thumbnail?: TdFileRef;
}

export function fileRef(file: TdObject | undefined, preview: Preview = {}): TdFileRef | undefined {
  const id = file && TdJson.integer(file, "id");
  if (id === undefined) return undefined;
  const { miniThumb, thumbnail } = preview;
  return { id, miniThumb, thumbnail: thumbnail?.id === id ? undefined : thumbnail };
}

/** The file of a TDLib `thumbnail`. */
export function thumbnailRef(media: TdObject, key: string, miniThumb?: string): TdFileRef | undefined {
  const thumbnail = TdJson.obj(media, key);
  return thumbnail && fileRef(TdJson.obj(thumbnail, "file"), { miniThumb });
}

const base64 = /^[A-Za-z0-9+/]+={0,2}$/;

/** The picture inside a TDLib `minithumbnail`, as Base64 text. */
export function decodeMiniThumb(minithumbnail: TdObject | undefined): string | undefined {
  const data = readText(minithumbnail, "data");
  return data !== undefined && data.length % 4 === 0 && base64.test(data) ? data : undefined;
}

export function miniThumbOf(media: TdObject): string | undefined {
  return decodeMiniThumb(TdJson.obj(media, "minithumbnail"));
}

/** The small picture of a chat or user. */
export function smallPhoto(photo: TdObject | undefined): TdFileRef | undefined {
  return photo && fileRef(TdJson.obj(photo, "small"), { miniThumb: miniThumbOf(photo) });
}
