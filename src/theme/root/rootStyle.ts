import { brandProperties } from "../colors/brandShades.ts";
import { brightnessOfMode } from "../colors/brightness.ts";
import { cssFontFamily, interfaceFontFamily } from "../fonts/fontChains.ts";
import { AppMonospaceFontChoice, decodeGoogleFontFamily, webFamilyOf } from "../fonts/fontFamilies.ts";
import type { ThemeController } from "../ThemeController.ts";

export interface RootStyle {
  readonly attributes: Readonly<Record<string, string | null>>;
  readonly properties: Readonly<Record<string, string>>;
}

/** The whole look as attributes and properties of one element: no view has to be drawn again for it. */
export function rootStyleOf(theme: ThemeController): RootStyle {
  return {
    attributes: {
      "data-theme": brightnessOfMode(theme.mode),
      "data-reduce-transparency": theme.reduceTransparency ? "" : null,
    },
    properties: {
      zoom: String(theme.interfaceScale),
      "--interface-scale": String(theme.interfaceScale),
      // The interface scale enlarges text too, which is to end at the font scale alone.
      "--font-scale": String(theme.fontScale / theme.interfaceScale),
      ...brandProperties(theme.brandColor),
      "--font-family": interfaceFontFamily(theme.effectiveFontFamilyChain),
      "--font-family-mono": cssFontFamily([
        ...theme.codeFontFamilyChain,
        ...theme.effectiveFontFamilyChain.slice(1),
      ]),
    },
  };
}

/** Starts loading the chosen fonts that come from the web catalogue. */
export function requestWebFonts(theme: ThemeController): void {
  const { fontFallbackChain, monospaceFontChoice, customMonospaceFontFamily } = theme;
  const codeFamily =
    monospaceFontChoice === "custom"
      ? decodeGoogleFontFamily(customMonospaceFontFamily)
      : AppMonospaceFontChoice.fonts[monospaceFontChoice].webFamily;
  const families = new Set([...fontFallbackChain.map(webFamilyOf), codeFamily]);
  for (const family of families) {
    // One that the catalogue no longer has is drawn with the next font of the chain.
    if (family && theme.webFonts.families.includes(family)) theme.webFonts.use(family);
  }
}
