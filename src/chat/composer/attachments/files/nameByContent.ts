import type { FileFormat } from "../../../../media/files/fileFormat.ts";

/** In bytes, as file systems count them. */
const longestName = 255;

const pictures = /\.(?:jpe?g|jfif|a?png|webp|avif|hei[cf]|bmp|ico|tiff?)$/i;
/** Sounds are often built like films. */
const films = /\.(?:mp4|mov|qt|m4[abv]|webm|weba|mk[av])$/i;

/** The name under which a file goes out. Where other programs would take it for something else, the right ending joins it. */
export function nameByContent(name: string, format: FileFormat | undefined): string {
  // Some systems write an accent as a letter of its own, which others leave out.
  const clean =
    name
      .normalize("NFC")
      .trim()
      .replace(/[\s.]+$/, "") || name;
  if (!format) return clean;
  const { kind, ending } = format;
  // Raw photos are built like it, and every maker of cameras has another ending for them. A date is none.
  if (ending === "tif" && /\.\d*[a-z]\w*$/i.test(clean)) return clean;
  const usual = ending === "gif" ? /\.gif$/i : kind === "video" ? films : pictures;
  const named = `${clean}.${ending}`;
  return usual.test(clean) || new TextEncoder().encode(named).length > longestName ? clean : named;
}
