import { countryName } from "./countryName.ts";
import { english, type LocaleKey } from "./supportedLocales.ts";
import type { TextTable } from "./texts/defineTexts.ts";
import { en } from "./texts/en.ts";
import type { Text } from "./texts/Text.ts";

const sources = import.meta.glob<Record<string, TextTable>>("./texts/{zhHans,zhHant,ja,ko,fr,es,de}.ts");

const tables = new Map<LocaleKey, TextTable>([[english.key, en]]);

/** Fetches a language's texts; English ones are always there. */
export async function loadStringTable(key: LocaleKey): Promise<void> {
  if (tables.has(key)) return;
  const texts = (await sources[`./texts/${key}.ts`]?.())?.[key];
  if (texts) tables.set(key, texts);
}

/** The text or country name for a key: in the language, else in English, else none. */
export function lookUp(locale: LocaleKey, key: string): Text | undefined {
  return own(tables.get(locale), key) ?? countryName(locale, key) ?? own(en, key);
}

/** Keys may be any text, also one like "constructor". */
function own(table: TextTable | undefined, key: string): Text | undefined {
  return table && Object.hasOwn(table, key) ? table[key] : undefined;
}
