import { AppMonospaceFontChoice, runtimeFamilyOfWebFont, webFamilyOf } from "./fontFamilies.ts";

const interfaceTail = ["Noto Sans CJK SC", "Noto Sans CJK TC", "Noto Sans", "sans-serif"];
const monospaceTail = ["monospace", "Roboto Mono", "Noto Sans Mono"];

/** Trimmed, without blanks and repeats; the first of equal entries stays. */
export function uniqueFamilies(families: readonly string[]): string[] {
  return [...new Set(families.map((family) => family.trim()))].filter((family) => family !== "");
}

/** The families of all interface text, the preferred one first. */
export function interfaceFontChain(chosen: readonly string[], emojiFamilies: readonly string[]): string[] {
  const [first = "Roboto", ...rest] = chosen;
  return uniqueFamilies([first, ...emojiFamilies, ...rest, ...interfaceTail]);
}

/** The families of all code text, the preferred one first. */
export function codeFontChain(choice: AppMonospaceFontChoice, customFamily: string): string[] {
  const preferred = choice === "custom" ? customFamily : "";
  return uniqueFamilies([
    preferred,
    AppMonospaceFontChoice.fonts[choice].fontFamily,
    ...monospaceTail,
    ...interfaceTail,
  ]);
}

/** Chinese, Japanese and Korean fonts draw the same characters in their own ways; theme.css knows the language. */
const languageFont = "var(--language-font, sans-serif)";

/** The program's own, where none is installed: a slice is loaded when a character of it is drawn. */
export const bundledEastAsian = ["Noto Sans SC Variable", "Noto Sans KR Variable", "Noto Sans TC Variable"];

/** Written without quotes. */
const keywords = new Set([languageFont, "monospace", "sans-serif", "serif", "system-ui", "cursive"]);

/** The chain of interface text as the style sheet property wants it. */
export function interfaceFontFamily([first = "sans-serif", ...rest]: readonly string[]): string {
  // Emoji fonts hold digits too: those of a text whose own font isn't there must not come from them.
  return cssFontFamily([first, "Zelk Digits", ...rest]);
}

/** A chain as the style sheet property wants it. */
export function cssFontFamily(chain: readonly string[]): string {
  return uniqueFamilies(chain.flatMap(familyNames))
    .map((family) => (keywords.has(family) ? family : JSON.stringify(family)))
    .join(", ");
}

/** The names under which the page may know an entry's font. */
function familyNames(entry: string): string[] {
  if (entry === "Roboto") return ["Roboto Variable", "Roboto"];
  if (entry === interfaceTail[0]) return [languageFont, entry, ...bundledEastAsian];
  const webFamily = webFamilyOf(entry);
  return webFamily ? [runtimeFamilyOfWebFont(webFamily), webFamily] : [entry];
}
