import type { Locale } from "./Locale.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/** The languages that the program has texts in; each names a file in `texts/`. */
export type LocaleKey = "zhHans" | "zhHant" | "ja" | "ko" | "en" | "fr" | "es" | "de";

export interface AppLocaleOption {
  readonly key: LocaleKey;
  readonly locale: Locale;
  /** The language's own name. */
  readonly label: TextKey;
}

const simplifiedChinese: AppLocaleOption = {
  key: "zhHans",
  locale: { language: "zh", script: "Hans" },
  label: "appLocaleSimplifiedChinese",
};

const traditionalChinese: AppLocaleOption = {
  key: "zhHant",
  locale: { language: "zh", script: "Hant" },
  label: "appLocaleTraditionalChinese",
};

export const english: AppLocaleOption = {
  key: "en",
  locale: { language: "en" },
  label: "appLocaleEnglish",
};

/** In the order in which the language settings list them. */
export const appLocaleOptions: readonly AppLocaleOption[] = [
  simplifiedChinese,
  traditionalChinese,
  { key: "ja", locale: { language: "ja" }, label: "appLocaleJapanese" },
  { key: "ko", locale: { language: "ko" }, label: "appLocaleKorean" },
  english,
  { key: "fr", locale: { language: "fr" }, label: "appLocaleFrench" },
  { key: "es", locale: { language: "es" }, label: "appLocaleSpanish" },
  { key: "de", locale: { language: "de" }, label: "appLocaleGerman" },
];

const traditionalCountries = new Set(["TW", "HK", "MO"]);

/** The program's language for any locale; English when it has none. */
export function optionFor(locale: Locale): AppLocaleOption {
  if (locale.language !== "zh") {
    return appLocaleOptions.find((option) => option.locale.language === locale.language) ?? english;
  }
  const isTraditional =
    locale.script === "Hant" || (locale.country !== undefined && traditionalCountries.has(locale.country));
  return isTraditional ? traditionalChinese : simplifiedChinese;
}

/** Whether the program speaks the locale's language, in a script that it has. */
export function isSupportedLocale(locale: Locale): boolean {
  return appLocaleOptions.some(
    (option) =>
      option.locale.language === locale.language &&
      (option.locale.script === undefined ||
        option.locale.script === locale.script ||
        (option.key === "zhHans" && locale.script === undefined)),
  );
}
