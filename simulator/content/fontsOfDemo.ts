/*
 * Answers requests for fonts from the demo's samples. One function tells three kinds of address
 * apart: a font file under the common prefix, the emoji manifest, and a stylesheet for one text
 * family. Manifest and stylesheet point to addresses made by `addressOf`, which come back here as
 * requests of the first kind.
 */
import { sample } from "../media/sample.ts";

/** Of the whole web catalogue the demo has these. */
const textFonts = ["Caveat", "Fira Code", "JetBrains Mono", "Pacifico", "Roboto Mono", "Space Mono"];

const emojiFonts = [
  { key: "twemoji", label: "Twemoji", license: "OFL 1.1", emoji_version: "15.0", file: "Twemoji" },
  { key: "noto-mono", label: "Noto Emoji", license: "OFL 1.1", emoji_version: "15.1", file: "Noto_Emoji" },
];

const files = "https://fonts.example/files/";

interface FontAddresses {
  readonly webFontUrl: string;
  readonly emojiFontManifestUrl: string;
}

/** What the catalogues of fonts answer, and the fonts themselves; undefined for other addresses. */
export async function fontsOfDemo(url: string, addresses: FontAddresses): Promise<Uint8Array | undefined> {
  if (url.startsWith(files)) return sample(`fonts/${url.slice(files.length)}`).read();
  if (url === addresses.emojiFontManifestUrl) {
    const fonts = emojiFonts.map(({ file, ...font }) => ({ ...font, formats: { glyf: addressOf(file) } }));
    return new TextEncoder().encode(JSON.stringify({ fonts }));
  }
  if (!url.startsWith(`${addresses.webFontUrl}?`)) return undefined;
  // `?family=Fira+Code:wght@400` gives "Fira Code", since `searchParams` reads the plus as a
  // space; its file is then `Fira_Code.ttf`.
  const family = new URL(url).searchParams.get("family")?.split(":")[0] ?? "";
  if (!textFonts.includes(family)) return undefined;
  return new TextEncoder().encode(
    `@font-face { font-weight: 400; src: url(${addressOf(family.replaceAll(" ", "_"))}) }`,
  );
}

function addressOf(file: string): string {
  return `${files}${file}.ttf`;
}
