import type { Methods } from "./Methods.ts";

/** Telegram's own texts, of which there are few here. */
export const languages: Methods = {
  "langpack.getLanguages": () => Object.keys(wordsForSettings).map(language),
  "langpack.getLanguage": (_, { lang_code }) => language(lang_code),
  "langpack.getLangPack": (_, { lang_code }) => ({
    _: "langPackDifference",
    lang_code,
    from_version: 0,
    version: 1,
    strings: strings(lang_code),
  }),
  "langpack.getStrings": (_, { lang_code, keys }) =>
    strings(lang_code).filter(({ key }) => keys.includes(key)),
  "langpack.getDifference": (_, { lang_code, from_version }) => ({
    _: "langPackDifference",
    lang_code,
    from_version,
    version: 1,
  }),
};

const wordsForSettings: Readonly<Record<string, string>> = { en: "Settings", de: "Einstellungen" };

const language = (lang_code: string) =>
  ({
    _: "langPackLanguage",
    official: true,
    name: lang_code === "de" ? "German" : "English",
    native_name: lang_code === "de" ? "Deutsch" : "English",
    lang_code,
    plural_code: lang_code,
    strings_count: 1,
    translated_count: 1,
    translations_url: "",
  }) as const;

const strings = (code: string) => [
  { _: "langPackString" as const, key: "Settings", value: wordsForSettings[code] ?? "Settings" },
];
