/*
 * Lists the target languages once for two readers: the settings page offers them in this order,
 * and the controller takes a label from the first entry that fits.
 */
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

interface TranslationLanguage {
  /**
   * Also fits longer codes that go on after a hyphen, so "pt" serves "pt-BR". A bare "zh" placed
   * before "zh-Hans" would therefore give its label to both Chinese scripts.
   */
  readonly code: string;
  readonly labelKey: TextKey;
}

/** The languages that messages can be translated into. */
export const translationLanguages: readonly TranslationLanguage[] = [
  { code: "zh-Hans", labelKey: "appLocaleSimplifiedChinese" },
  { code: "zh-Hant", labelKey: "appLocaleTraditionalChinese" },
  { code: "en", labelKey: "appLocaleEnglish" },
  { code: "ja", labelKey: "appLocaleJapanese" },
  { code: "ko", labelKey: "appLocaleKorean" },
  { code: "fr", labelKey: "appLocaleFrench" },
  { code: "de", labelKey: "appLocaleGerman" },
  { code: "es", labelKey: "appLocaleSpanish" },
  { code: "ru", labelKey: "appLocaleRussian" },
  { code: "ar", labelKey: "appLocaleArabic" },
  { code: "pt", labelKey: "appLocalePortuguese" },
  { code: "it", labelKey: "appLocaleItalian" },
  { code: "tr", labelKey: "appLocaleTurkish" },
  { code: "vi", labelKey: "appLocaleVietnamese" },
  { code: "th", labelKey: "appLocaleThai" },
  { code: "id", labelKey: "appLocaleIndonesian" },
  { code: "ms", labelKey: "appLocaleMalay" },
  { code: "hi", labelKey: "appLocaleHindi" },
  { code: "uk", labelKey: "appLocaleUkrainian" },
];
