import type { ThemeController } from "../ThemeController.ts";
import { interfaceFontFamily } from "./fontChains.ts";

/** A letter, a sign and emoji, one from each part of the fonts that most chats need. */
const samples = "ā→❌⌚⚽✈🍕🔥🎓😀🐦";

/** All text is laid out anew whenever another part of a font comes: better before somebody reads than meanwhile. */
export function preloadFonts(theme: ThemeController): void {
  const [letters, emoji] = theme.effectiveFontFamilyChain;
  document.fonts.load(`1em ${interfaceFontFamily([letters!, emoji!])}`, samples).catch(() => {});
}
