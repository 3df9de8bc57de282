import { uniqueFamilies } from "./fontChains.ts";

export interface EmojiFontChoice {
  /** "system", or the key of a font in the emoji font catalogue. */
  readonly key: string;
  /** A string key for the system's font, else the font's own name. */
  readonly label: string;
  readonly license?: string;
  /** The family under which the font is registered; absent until it is loaded. */
  readonly runtimeFamily?: string;
}

export const systemEmojiFont: EmojiFontChoice = {
  key: "system",
  label: "emojiFontCatalogSystemDefault",
};

export const EmojiFontChoice = {
  isSystem: (choice: EmojiFontChoice): boolean => choice.key === systemEmojiFont.key,

  fontFamilies: (choice: EmojiFontChoice): string[] =>
    uniqueFamilies([choice.runtimeFamily ?? "", "Noto Color Emoji"]),

  runtimeFamilyForKey: (key: string): string => `ZelkEmoji_${key.replace(/[^A-Za-z0-9_]/g, "_")}`,
};

/** Older builds stored the names of a fixed list instead of catalogue keys. */
const formerNames = new Map([
  ["", "system"],
  ["notoColor", "noto"],
  ["noto", "noto-mono"],
  ["fluentMono", "fluent-mono"],
  ["fluentFlat", "fluent-flat"],
  ["openMoji", "openmoji"],
  ["emojiTwo", "emojitwo"],
  ["tossFace", "tossface"],
]);

export function normalizeEmojiFontKey(stored: string | undefined): string {
  const key = (stored ?? "").trim();
  return formerNames.get(key) ?? key;
}
