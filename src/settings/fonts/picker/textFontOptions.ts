/*
 * Builds the options for text fonts, and holds the parts that the picker for code shares: how an
 * installed or a web family becomes an option, how names are compared and which families are
 * downloaded. Installed and web fonts are sorted apart and then joined, so no web font comes
 * before an installed one.
 */
import { encodeGoogleFontFamily } from "../../../theme/fonts/fontFamilies.ts";
import type { WebFontLoader } from "../../../theme/fonts/WebFontLoader.ts";
import type { FontOption } from "./FontOption.ts";
import { textSample } from "./samples.ts";

/** Installed families that people look for first. */
const popular = [
  "sans",
  "sans-serif",
  "roboto",
  "noto sans",
  "noto serif",
  "droid sans",
  "monospace",
  "serif",
];

/** The installed families, popular ones first, and after them those of the web catalogue. */
export function textFontOptions(
  installed: readonly string[],
  families: readonly string[],
  downloaded: ReadonlySet<string>,
): FontOption[] {
  const own = installed.map((family) => ({ ...installedFont(family, textSample), rank: rankOf(family) }));
  // One rank for all, so that the name alone decides among web fonts.
  const web = families.map((family) => ({ ...webFont(family, textSample, downloaded), rank: 0 }));
  return [own, web].flatMap((options) =>
    options.sort((a, b) => a.rank - b.rank || compareNames(a.title, b.title)),
  );
}

export function installedFont(family: string, detail: string): FontOption {
  return { id: family, title: family, detail, status: "appearanceSystem", font: family, isHere: true };
}

/**
 * The encoded family is both the id and the font to draw with. Whether it is here is looked up by
 * the exact name.
 */
export function webFont(family: string, detail: string, downloaded: ReadonlySet<string>): FontOption {
  const id = encodeGoogleFontFamily(family);
  const isHere = downloaded.has(family);
  const status = isHere ? "appearanceGoogleDownloaded" : "Google";
  return { id, title: family, detail, status, font: id, isHere };
}

/** The web families that can be drawn with without a network. */
export async function downloadedFamilies(webFonts: WebFontLoader): Promise<ReadonlySet<string>> {
  const files = await webFonts.files();
  return new Set(files.filter(({ variant }) => variant !== "").map(({ family }) => family));
}

/**
 * Names that differ only in case are equal, and a stable sort leaves them in the order they came
 * in. No rules of a language are applied.
 */
export function compareNames(a: string, b: string): number {
  const [first, second] = [a.toLowerCase(), b.toLowerCase()];
  if (first === second) return 0;
  return first < second ? -1 : 1;
}

/**
 * The exact match has to be tried first: "sans-serif" would otherwise be found by its beginning
 * "sans" and get 0 in place of 1. What matches nothing gets 8, after all popular ones.
 */
function rankOf(family: string): number {
  const name = family.toLowerCase();
  const exact = popular.indexOf(name);
  const rank = exact >= 0 ? exact : popular.findIndex((begin) => name.startsWith(begin));
  return rank >= 0 ? rank : popular.length;
}
