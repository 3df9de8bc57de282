import type { ComposerLocalMediaKind } from "../../chat/model/records/MediaSendResult.ts";
import { statedPixels } from "./statedPixels.ts";

export interface FileFormat {
  /** How such a file is sent. */
  readonly kind: ComposerLocalMediaKind;
  /** What its name ends in. */
  readonly ending: string;
}

/** Cameras write much about a photo before they say how large it is. */
export const headLength = 128 * 1024;
/** What tells a moving picture from a still one may stand behind its colours. */
const beginningLength = 16 * 1024;

/** More than any camera takes. A small file can claim far more, and whoever looks at it needs memory for each. */
const mostPixels = 2 ** 28;

/** By what such a file begins with. Whatever isn't here, drawings in words among it, is a file and nothing else. */
const formats: readonly (FileFormat & { readonly beginning: RegExp })[] = [
  { kind: "photo", ending: "jpg", beginning: /^\xff\xd8\xff/ },
  { kind: "animation", ending: "png", beginning: /^\x89PNG(?:(?!IDAT).)*acTL/s },
  { kind: "photo", ending: "png", beginning: /^\x89PNG/ },
  // Letters alone aren't its size: that is a text about such files.
  { kind: "animation", ending: "gif", beginning: /^GIF8[79]a(?![\t\n\r -~]{4})/ },
  { kind: "animation", ending: "webp", beginning: /^RIFF.{4}WEBPVP8X(?:(?!VP8[ L]).)*ANIM/s },
  { kind: "photo", ending: "webp", beginning: /^RIFF.{4}WEBP/s },
  { kind: "animation", ending: "avif", beginning: /^.{4}ftypavis/s },
  { kind: "photo", ending: "avif", beginning: /^.{4}ftyp(?:avif|mif1.{4}(?:.{4}){0,6}avif)/s },
  { kind: "photo", ending: "heic", beginning: /^.{4}ftyp(?:hei[cmsx]|hev[cmsx]|mif1|msf1)/s },
  { kind: "photo", ending: "bmp", beginning: /^BM.{4}\0{4}/s },
  { kind: "photo", ending: "ico", beginning: /^\0\0[^\0]\0[^\0]\0.{3}\0/s },
  { kind: "photo", ending: "tif", beginning: /^(?:II\*\0|MM\0\*)/ },
  // A text may begin with "The free": the boxes that are called like words are small.
  {
    kind: "video",
    ending: "mov",
    beginning: /^(?:.{4}(?:ftypqt|moov|mdat)|\0.{3}(?:wide|free|skip|pnot))/s,
  },
  // Others with such a box are sounds, films of old phones, and pictures that hardly anything shows.
  { kind: "video", ending: "mp4", beginning: /^.{4}ftyp(?!M4[ABP]|3g|aax|crx|j[pxm])/s },
  { kind: "video", ending: "webm", beginning: /^.E\xdf\xa3.{0,40}webm/s },
  { kind: "video", ending: "mkv", beginning: /^.E\xdf\xa3.{0,40}matroska/s },
];

/** What is in a file, whatever its name says. Undefined for what is sent as a file. */
export async function fileFormat(file: Blob): Promise<FileFormat | undefined> {
  const head = await file.slice(0, headLength).arrayBuffer();
  const start = String.fromCharCode(...new Uint8Array(head).subarray(0, beginningLength));
  const format = formats.find(({ beginning }) => beginning.test(start));
  const isVast = format && statedPixels(new DataView(head), format.ending) > mostPixels;
  return isVast ? { ...format, kind: "document" } : format;
}
