import { mediaKind } from "../../../model/sending/mediaKind.ts";

/** As much of a file as tells what is in it. */
const beginningLength = 64;
/** In bytes, as file systems count them. */
const longestName = 255;

const contents: Readonly<Record<string, RegExp>> = {
  jpg: /^\xff\xd8\xff/,
  png: /^\x89PNG/,
  gif: /^GIF8[79]a/,
  webp: /^RIFF.{4}WEBP/s,
  heic: /^.{4}ftyp(?:hei[cmsx]|hev[cx]|mif1|msf1)/s,
  avif: /^.{4}ftypavi[fs]/s,
  mov: /^.{4}ftypqt/s,
  mp4: /^.{4}ftyp(?:iso[m2-9]|mp4[12]|avc1|M4V|MSNV)/s,
  webm: /^.E\xdf\xa3.*webm/s,
  mkv: /^.E\xdf\xa3.*matroska/s,
};

/**
 * The name under which a file goes out, and which tells its kind from then on. Where it says something else than the
 * file's beginning, the right ending joins it.
 */
export async function nameByContent(
  name: string,
  read: (length: number) => Promise<Uint8Array>,
): Promise<string> {
  const clean = name.trim().replace(/[\s.]+$/, "") || name;
  // Why it can't be read is told when it is copied.
  const start = String.fromCharCode(...(await read(beginningLength).catch(() => [])));
  const ending = Object.keys(contents).find((one) => contents[one]!.test(start));
  if (!ending) return clean;
  const named = `${clean}.${ending}`;
  if (new TextEncoder().encode(named).length > longestName) return clean;
  const [said, found] = [mediaKind(clean), mediaKind(named)];
  // Sounds are often built like films.
  const isOther = found === "video" && said === "document" && clean.includes(".");
  return said === found || isOther ? clean : named;
}
