import { cssFontFamily, interfaceFontChain } from "../../theme/fonts/fontChains.ts";

const emojiFonts = ["Noto Color Emoji"];

/** Texts in a font that a stored family names, or in the program's own, whatever the user chose for the interface. */
export function previewFamily(font?: string): string {
  return cssFontFamily(interfaceFontChain(font ? [font] : [], emojiFonts));
}
