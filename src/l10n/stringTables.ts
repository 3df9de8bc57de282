import { countryNameForLocale } from "./countryNameForLocale.ts";
import { english, type LocaleKey } from "./supportedLocales.ts";
import type { TextTable } from "./texts/defineTexts.ts";
import { en } from "./texts/en.ts";
import type { Text } from "./texts/Text.ts";

const sources: Readonly<Record<Exclude<LocaleKey, "en">, () => Promise<TextTable>>> = {
  zhHans: async () => (await import("./texts/zhHans.ts")).zhHans,
  zhHant: async () => (await import("./texts/zhHant.ts")).zhHant,
  ja: async () => (await import("./texts/ja.ts")).ja,
  ko: async () => (await import("./texts/ko.ts")).ko,
  fr: async () => (await import("./texts/fr.ts")).fr,
  es: async () => (await import("./texts/es.ts")).es,
  de: async () => (await import("./texts/de.ts")).de,
};

const tables = new Map<LocaleKey, TextTable>([[english.key, en]]);

/** Fetches a language's texts; English ones are always there. */
export async function loadStringTable(key: LocaleKey): Promise<void> {
  if (key === "en" || tables.has(key)) return;
  tables.set(key, await sources[key]());
}

/** The text or country name for a key: in the language, else in English, else none. */
export function lookUp(locale: LocaleKey, key: string): Text | undefined {
  return own(tables.get(locale), key) ?? countryNameForLocale(locale, key) ?? own(en, key);
}

/** Keys may be any text, also one like "constructor". */
function own(table: TextTable | undefined, key: string): Text | undefined {
  return table && Object.hasOwn(table, key) ? table[key] : undefined;
}
