import { interfaceFontChain, interfaceFontFamily } from "../../theme/fonts/fontChains.ts";

const emojiFonts = ["Noto Color Emoji"];
/** Made once: rows that fly past ask for it thousands of times a second. */
const ownFamily = interfaceFontFamily(interfaceFontChain([], emojiFonts));

/** Texts in a font that a stored family names, or in the program's own, whatever the user chose for the interface. */
export function previewFamily(font?: string): string {
  return font ? interfaceFontFamily(interfaceFontChain([font], emojiFonts)) : ownFamily;
}
