import { localeToTag } from "./Locale.ts";
import { appLocaleOptions, type LocaleKey } from "./supportedLocales.ts";

/** English names that say more than the platform's, or say it shorter. */
const englishNames: Readonly<Record<string, string>> = {
  HK: "Hong Kong, China",
  MO: "Macao, China",
  TW: "Taiwan, China",
  CD: "DR Congo",
  CG: "Republic of the Congo",
  KP: "North Korea",
  KR: "South Korea",
  PS: "Palestine",
  XK: "Kosovo",
};

/** Their full names are too long for a row; the short names of other countries are abbreviations. */
const shortNamed = new Set(["HK", "MO", "PS"]);

const names = new Map<string, Intl.DisplayNames>();

/** The name for a key such as "countryDE", in the given language; none for any other key. */
export function countryNameForLocale(locale: LocaleKey, key: string): string | undefined {
  const code = /^country([A-Z]{2})$/.exec(key)?.[1];
  // "ZZ" stands for an unknown region.
  if (code === undefined || code === "ZZ") return undefined;
  if (locale === "en" && englishNames[code]) return englishNames[code];
  return displayNames(locale, shortNamed.has(code) ? "short" : "long").of(code);
}

function displayNames(locale: LocaleKey, style: "short" | "long"): Intl.DisplayNames {
  const id = `${locale} ${style}`;
  let found = names.get(id);
  if (!found) {
    const option = appLocaleOptions.find((candidate) => candidate.key === locale);
    const tag = option ? localeToTag(option.locale) : "en";
    found = new Intl.DisplayNames(tag, { type: "region", style, fallback: "none" });
    names.set(id, found);
  }
  return found;
}
