/*
 * Builds the options for the font of code and translates between their ids and the theme's
 * settings. An id has one of three forms: a prefixed choice of the program, a bare installed
 * family, or an encoded web family. chosenMonospaceId and chooseMonospaceFont are the two
 * directions, and have to agree with the ids that the list gives out, or no row is marked as
 * chosen.
 */
import {
  AppMonospaceFontChoice,
  decodeGoogleFontFamily,
  encodeGoogleFontFamily,
} from "../../../theme/fonts/fontFamilies.ts";
import type { ThemeController } from "../../../theme/ThemeController.ts";
import type { FontOption } from "./FontOption.ts";
import { codeSample } from "./samples.ts";
import { compareNames, installedFont, webFont } from "./textFontOptions.ts";

/** Those of the program itself; the rest is chosen by family. */
const ownChoices = ["system", "courierNew"] as const satisfies readonly AppMonospaceFontChoice[];

/**
 * Keeps a choice of the program apart from an installed family of the same name.
 */
const ownPrefix = "choice:";

/**
 * The place in this list is the rank. Names are compared with their case, unlike those of text
 * fonts.
 */
const commonInstalled = ["monospace", "Roboto Mono", "Noto Sans Mono"];

/** The best known first. */
const preferredWeb = [
  "Roboto Mono",
  "Source Code Pro",
  "JetBrains Mono",
  "Fira Code",
  "IBM Plex Mono",
  "Noto Sans Mono",
  "Space Mono",
  "Inconsolata",
  "Ubuntu Mono",
  "Anonymous Pro",
  "DM Mono",
  "Red Hat Mono",
  "Geist Mono",
  "Courier Prime",
];

/**
 * Sorted by name when the options are built, so the order here has no effect. A family shows only
 * if the web catalogue has it too.
 */
const otherWeb = [
  "Azeret Mono",
  "B612 Mono",
  "Chivo Mono",
  "Cousine",
  "Cutive Mono",
  "Datatype",
  "Fira Mono",
  "Fragment Mono",
  "Google Sans Code",
  "Intel One Mono",
  "Iosevka Charon",
  "Iosevka Charon Mono",
  "Kode Mono",
  "LXGW WenKai Mono TC",
  "Lekton",
  "Libertinus Mono",
  "Lilex",
  "M PLUS 1 Code",
  "M PLUS Code Latin",
  "Major Mono Display",
  "Martian Mono",
  "Monofett",
  "Nanum Gothic Coding",
  "Nova Mono",
  "Overpass Mono",
  "Oxygen Mono",
  "PT Mono",
  "Reddit Mono",
  "Rubik Mono One",
  "Share Tech Mono",
  "Sixtyfour",
  "Sixtyfour Convergence",
  "Sometype Mono",
  "Sono",
  "Spline Sans Mono",
  "Syne Mono",
  "Ubuntu Sans Mono",
  "VT323",
  "Victor Mono",
  "Workbench",
  "Xanh Mono",
];

/** The program's own choices, the installed families, and those of the web catalogue. */
export function monospaceFontOptions(
  installed: readonly string[],
  families: ReadonlySet<string>,
  downloaded: ReadonlySet<string>,
): FontOption[] {
  return [
    ...ownChoices.map((choice): FontOption => {
      // The id and title of installedFont are replaced, while its font stays the family, in which
      // the row is drawn. So Courier New can appear both as "choice:courierNew" and as an
      // installed family.
      const { label, fontFamily } = AppMonospaceFontChoice.fonts[choice];
      return { ...installedFont(fontFamily, codeSample), id: ownPrefix + choice, title: label };
    }),
    ...installed
      .filter((family) => /mono|menlo|courier/i.test(family))
      .sort((a, b) => rankOf(a) - rankOf(b) || compareNames(a, b))
      .map((family) => installedFont(family, codeSample)),
    ...[...preferredWeb, ...otherWeb.toSorted(compareNames)]
      .filter((family) => families.has(family))
      .map((family) => webFont(family, codeSample, downloaded)),
  ];
}

/** The option that the settings stand for; a former choice may have none. */
export function chosenMonospaceId(theme: ThemeController): string {
  // A choice with a web family gets that family's id: googleJetBrainsMono becomes
  // "google:JetBrains Mono" and marks the same row as a custom choice of it. A custom choice
  // without a family counts as the system's.
  const { monospaceFontChoice: choice, customMonospaceFontFamily: custom } = theme;
  if (choice !== "custom") {
    const { webFamily } = AppMonospaceFontChoice.fonts[choice];
    return webFamily ? encodeGoogleFontFamily(webFamily) : ownPrefix + choice;
  }
  const webFamily = decodeGoogleFontFamily(custom);
  return webFamily ? encodeGoogleFontFamily(webFamily) : custom || `${ownPrefix}system`;
}

/**
 * Looks through all choices and not only those listed, because cancelling may hand back the id of
 * a former one, such as "choice:menlo".
 */
export function chooseMonospaceFont(theme: ThemeController, id: string): void {
  const choice = AppMonospaceFontChoice.values.find((own) => ownPrefix + own === id);
  if (choice) theme.monospaceFontChoice = choice;
  else theme.setCustomMonospaceFont(id);
}

/**
 * An exact name goes before a beginning. "Noto Sans Mono CJK" gets 2 by its beginning, and "Ubuntu
 * Mono" gets 3, the length of the list, which puts it after all the common ones.
 */
function rankOf(family: string): number {
  const exact = commonInstalled.indexOf(family);
  const rank = exact >= 0 ? exact : commonInstalled.findIndex((begin) => family.startsWith(begin));
  return rank >= 0 ? rank : commonInstalled.length;
}
