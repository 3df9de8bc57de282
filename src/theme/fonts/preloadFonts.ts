import type { ThemeController } from "../ThemeController.ts";
import { bundledEastAsian, interfaceFontFamily } from "./fontChains.ts";

/** A letter, a sign and emoji, one from each part of the fonts that most chats need. */
const samples = "ā→❌⌚⚽✈🍕🔥🎓😀🐦";
/** A Chinese, Japanese or Korean font comes in some hundred parts. These have nearly all that is written every day … */
const commonParts = 40;
/** … and stand before these in its list, which begins with the rarest characters. */
const otherScripts = 4;

const chinese = ["Noto Sans SC Variable", "Noto Sans TC Variable"];

/** All text is laid out anew whenever another part of a font comes: better before somebody reads than meanwhile. */
export function preloadFonts(theme: ThemeController): void {
  const [letters, emoji] = theme.effectiveFontFamilyChain;
  document.fonts.load(`1em ${interfaceFontFamily([letters!, emoji!])}`, samples).catch(() => {});
  const begun = new Set<string>();
  const follow = () => {
    for (const { family, status } of document.fonts) {
      if (status !== "loaded" || begun.has(family) || !bundledEastAsian.includes(nameOf(family))) continue;
      for (const { family: other } of document.fonts)
        if (!begun.has(other) && areReadTogether(nameOf(family), nameOf(other))) {
          begun.add(other);
          preloadCommonParts(other);
        }
    }
  };
  follow();
  document.fonts.addEventListener("loadingdone", follow);
}

/** Whoever reads Chinese meets both ways of writing it, and one new layout does for both. */
function areReadTogether(one: string, other: string): boolean {
  return one === other || (chinese.includes(one) && chinese.includes(other));
}

/** Who reads some characters of a language will soon need others. */
function preloadCommonParts(family: string): void {
  const parts = [...document.fonts].filter((part) => part.family === family);
  for (const part of parts.slice(-commonParts - otherScripts, -otherScripts)) part.load().catch(() => {});
}

/** Browsers may give it in quotes. */
const nameOf = (family: string): string => family.replaceAll('"', "");
