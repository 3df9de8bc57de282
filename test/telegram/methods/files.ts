import { createHash } from "node:crypto";
import { encodeJpeg } from "../../../simulator/media/encodeJpeg.ts";
import { Picture } from "../../../simulator/media/Picture.ts";
import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { mediaKind } from "../world/mediaKind.ts";
import type { PlainPhoto } from "../world/Person.ts";
import { stickerDocument } from "../world/ServerStickerSet.ts";
import { now } from "../world/time.ts";
import type { Methods } from "./Methods.ts";

/** Files on their way up and down. */
export const files: Methods = {
  "upload.saveFilePart": (account, { file_id, file_part, bytes }) => {
    account.files.set(`part ${file_id} ${file_part}`, bytes);
    return true;
  },
  "upload.saveBigFilePart": (account, { file_id, file_part, bytes }) => {
    account.files.set(`part ${file_id} ${file_part}`, bytes);
    return true;
  },
  "upload.getFile": (account, { location, offset, limit }) => {
    const bytes = fileAt(account, location);
    const from = Number(offset);
    return {
      _: "upload.file",
      type: { _: "storage.fileUnknown" },
      mtime: now(),
      bytes: bytes.subarray(from, from + limit),
    };
  },
  // With them the library finds out whether a file on the disk is the one that it is to download.
  "upload.getFileHashes": (account, { location, offset }) => {
    const bytes = fileAt(account, location);
    const first = Number(offset) - (Number(offset) % hashedPart);
    const count = Math.max(0, Math.min(hashedAtOnce, Math.ceil((bytes.length - first) / hashedPart)));
    return Array.from({ length: count }, (_, index) => {
      const from = first + index * hashedPart;
      const part = bytes.subarray(from, from + hashedPart);
      const hash = createHash("sha256").update(part).digest();
      return { _: "fileHash", offset: from, limit: part.length, hash };
    });
  },
  "upload.getWebFile": (_, { offset, limit }) => ({
    _: "upload.webFile",
    size: map.length,
    mime_type: "image/png",
    file_type: { _: "storage.filePng" },
    mtime: now(),
    bytes: map.subarray(offset, offset + limit),
  }),
};

const hashedPart = 128 * 1024;
const hashedAtOnce = 8;

function fileAt(account: TelegramAccount, location: Read<"InputFileLocation">): Buffer {
  const id = "id" in location ? location.id : "photo_id" in location ? location.photo_id : 0;
  const preview = "thumb_size" in location && account.files.get(`file ${id} ${location.thumb_size}`);
  const bytes = preview || account.files.get(`file ${id}`);
  if (!bytes) throw new TelegramError(400, "LOCATION_INVALID");
  return bytes;
}

/** Every place looks like this: all green. */
const map = Buffer.from(
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR4nGPo2VcBAAOcAcPJf8uMAAAAAElFTkSuQmCC",
  "base64",
);

export const addPhoto = (account: TelegramAccount, bytes: Buffer) =>
  ({ _: "messageMediaPhoto", photo: newPhoto(account, bytes) }) as const;

/** The longer sides of Telegram's versions of a photo. */
const versions = { m: 320, x: 800, y: 1280 };
/** Those of what somebody or a group looks like. */
const portraitVersions = { a: 160, c: 640 };

export const newPortrait = (account: TelegramAccount, bytes: Buffer): PlainPhoto =>
  newPhoto(account, bytes, portraitVersions);

/** All black. */
const stillOfFilm = Buffer.from(encodeJpeg(new Picture(640, 640)));

/** Telegram takes its picture from the film; here that is always the same one. */
export function newMovingPortrait(account: TelegramAccount, film: Buffer): PlainPhoto {
  const photo = newPortrait(account, stillOfFilm);
  account.files.set(`file ${photo.id} u`, film);
  return { ...photo, video_sizes: [{ _: "videoSize", type: "u", w: 640, h: 640, size: film.length }] };
}

/** A picture that can be downloaded. All its versions have the same content. */
export function newPhoto(
  account: TelegramAccount,
  bytes: Buffer,
  sides: Readonly<Record<string, number>> = versions,
): PlainPhoto {
  const id = account.nextNumber();
  account.files.set(`file ${id}`, bytes);
  const { width, height } = sizeOfPicture(bytes);
  const sizes = Object.entries(sides).map(([type, side]) => {
    const share = Math.min(1, side / Math.max(width, height));
    const [w, h] = [Math.round(width * share), Math.round(height * share)] as const;
    return { _: "photoSize", type, w, h, size: bytes.length } as const;
  });
  const common = { access_hash: id, file_reference: Buffer.from("reference"), date: now(), dc_id: 2 };
  return { _: "photo", id, sizes, ...common };
}

export const addDocument = (...file: Parameters<typeof newDocument>) =>
  ({ _: "messageMediaDocument", document: newDocument(...file) }) as const;

/** A file that can be downloaded. */
export function newDocument(
  account: TelegramAccount,
  bytes: Buffer,
  mime_type: string,
  attributes: Written<"Vector<DocumentAttribute>">,
  /** What it looks like, as a JPEG. */
  preview?: Buffer,
): Extract<Written<"Document">, { readonly _: "document" }> {
  const id = account.nextNumber();
  account.files.set(`file ${id}`, bytes);
  const common = { access_hash: id, file_reference: Buffer.from("reference"), date: now(), dc_id: 2 };
  const document = { _: "document", id, mime_type, attributes, size: bytes.length, ...common } as const;
  if (!preview) return document;
  account.files.set(`file ${id} m`, preview);
  const { width: w, height: h } = sizeOfPicture(preview);
  return { ...document, thumbs: [{ _: "photoSize", type: "m", w, h, size: preview.length }] };
}

/** What the user sends, as everybody gets it. */
export function mediaOfInput(account: TelegramAccount, media: Read<"InputMedia">): Written<"MessageMedia"> {
  switch (media._) {
    case "inputMediaUploadedPhoto": {
      const { file, spoiler, ttl_seconds } = media;
      return { ...addPhoto(account, uploaded(account, file)), spoiler, ttl_seconds };
    }
    case "inputMediaUploadedDocument": {
      const { file, thumb, mime_type, force_file, nosound_video, spoiler, ttl_seconds } = media;
      // What is silent, and isn't called a video, goes round and round.
      const isSilentFilm = mime_type === "video/mp4" && !uploaded(account, file).includes("soun");
      const isMoving = !force_file && !nosound_video && (mime_type === "image/gif" || isSilentFilm);
      const attributes = [
        ...media.attributes,
        ...(isMoving ? [{ _: "documentAttributeAnimated" } as const] : []),
      ];
      const preview = thumb && uploaded(account, thumb);
      const made = addDocument(account, uploaded(account, file), mime_type, attributes, preview);
      return { ...made, voice: mediaKind(made) === "voice", spoiler, ttl_seconds };
    }
    case "inputMediaPhoto":
    case "inputMediaDocument": {
      const id = "id" in media.id ? media.id.id : 0;
      const document = media._ === "inputMediaDocument" && stickerDocument(Number(id));
      if (document) {
        account.settings.useSticker(Number(id));
        return { _: "messageMediaDocument", document };
      }
      const inMessages = account.allChats.flatMap(({ messages }) => messages.map((message) => message.media));
      const known = [...account.uploadedMedia, ...inMessages].find((one) => one && idOf(one) === id);
      if (known) return known;
      break;
    }
    case "inputMediaGeoPoint":
      return { _: "messageMediaGeo", geo: geoPointOf(media.geo_point) };
    case "inputMediaVenue":
      return { ...media, _: "messageMediaVenue", geo: geoPointOf(media.geo_point) };
    case "inputMediaGeoLive":
      return {
        ...media,
        _: "messageMediaGeoLive",
        geo: geoPointOf(media.geo_point),
        period: media.period ?? 0,
      };
    case "inputMediaContact":
      return { ...media, _: "messageMediaContact", user_id: 0 };
    case "inputMediaStory":
      return { _: "messageMediaStory", peer: account.chatOf(media.peer).peer, id: media.id };
    case "inputMediaTodo":
      return { _: "messageMediaToDo", todo: media.todo };
    case "inputMediaDice":
      return { _: "messageMediaDice", value: 3, emoticon: media.emoticon };
  }
  throw new TelegramError(400, "MEDIA_INVALID");
}

function geoPointOf(point: Read<"InputGeoPoint">): Written<"GeoPoint"> {
  if (point._ !== "inputGeoPoint") return { _: "geoPointEmpty" };
  return { _: "geoPoint", long: point.long, lat: point.lat, access_hash: 1 };
}

/** What somebody or a group looks like; nothing takes the picture away. */
export function photoOfInput(
  account: TelegramAccount,
  photo: Read<"InputChatPhoto">,
): Written<"Photo"> | undefined {
  if (photo._ !== "inputChatUploadedPhoto" || !photo.file) return undefined;
  return newPortrait(account, uploaded(account, photo.file));
}

function idOf(media: Written<"MessageMedia">): unknown {
  if (media._ === "messageMediaPhoto") return media.photo?._ === "photo" && media.photo.id;
  return media._ === "messageMediaDocument" && media.document?._ === "document" && media.document.id;
}

export function uploaded(
  account: TelegramAccount,
  file: Read<"InputFile"> | Extract<Read<"InputEncryptedFile">, { readonly parts: number }>,
): Buffer {
  const parts = "parts" in file ? file.parts : 0;
  return Buffer.concat(
    Array.from({ length: parts }, (_, part) => {
      const bytes = account.files.get(`part ${file.id} ${part}`);
      if (!bytes) throw new TelegramError(400, `FILE_PART_${part}_MISSING`);
      return bytes;
    }),
  );
}

/** The header of a JPEG picture tells them, behind other parts of various lengths; that of a PNG comes first. */
function sizeOfPicture(bytes: Buffer): { width: number; height: number } {
  if (bytes.toString("latin1", 1, 4) === "PNG")
    return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
  for (let at = 2; at + 9 < bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    const isHeader = bytes[at + 1]! >= 0xc0 && bytes[at + 1]! <= 0xc3;
    if (isHeader) return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) };
  }
  return { width: 800, height: 600 };
}
