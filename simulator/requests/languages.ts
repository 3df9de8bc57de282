/*
 * Serves the language packs and the list of countries with their calling codes, both from constant
 * tables. Each pack holds only a handful of strings. A string that it lacks is reported as deleted
 * rather than refused, so the app can tell a gap from an error. Nothing here depends on the
 * account or changes between requests.
 */
import type * as td from "../../protocol/generated/td.ts";
import { refuse, server } from "../core/requests.ts";

interface Pack {
  /**
   * Has to be asked for exactly as written here, in lower case. Its first two letters also serve
   * as the plural code.
   */
  readonly id: string;
  /**
   * In English, while `native` is in the language itself.
   */
  readonly name: string;
  readonly native: string;
  /**
   * Left out means left to right.
   */
  readonly isRtl?: boolean;
  /**
   * Only a part of the texts, and the keys differ from pack to pack: German has no "AttachGif",
   * for example.
   */
  readonly strings?: Readonly<Record<string, string>>;
}

/** Texts as the packs have them: bare words, and "un1" or "%1$s" where a name belongs. */
const packs: readonly Pack[] = [
  {
    id: "en",
    name: "English",
    native: "English",
    strings: {
      AttachPhoto: "Photo",
      AttachVideo: "Video",
      AttachGif: "GIF",
      AttachMusic: "Music",
      AttachAudio: "Voice message",
      AttachRound: "Video message",
      AttachDocument: "File",
      AttachSticker: "Sticker",
      AttachLocation: "Location",
      AttachContact: "Contact",
      Copy: "Copy",
      Edit: "Edit",
      Forward: "Forward",
      Members: "Members",
      Poll: "Poll",
      ActionPinnedText: 'un1 pinned "%1$s"',
      ActionChangedPhoto: "un1 changed the group photo",
      ActionAddUser: "un1 added un2",
      ActionInviteUser: "un1 joined the group via invite link",
      NotificationContactJoined: "%1$s joined Telegram!",
    },
  },
  {
    id: "de",
    name: "German",
    native: "Deutsch",
    strings: {
      AttachPhoto: "Foto",
      AttachVideo: "Video",
      AttachDocument: "Datei",
      Copy: "Kopieren",
      Edit: "Bearbeiten",
      Forward: "Weiterleiten",
      Members: "Mitglieder",
    },
  },
  {
    id: "fr",
    name: "French",
    native: "Français",
    strings: { AttachPhoto: "Photo", Copy: "Copier", Edit: "Modifier", Forward: "Transférer" },
  },
  {
    id: "es",
    name: "Spanish",
    native: "Español",
    strings: { AttachPhoto: "Foto", Copy: "Copiar", Edit: "Editar", Forward: "Reenviar" },
  },
  {
    id: "ar",
    name: "Arabic",
    native: "العربية",
    isRtl: true,
    strings: { AttachPhoto: "صورة", Copy: "نسخ", Edit: "تعديل" },
  },
  { id: "ko", name: "Korean", native: "한국어", strings: { AttachPhoto: "사진", Copy: "복사" } },
  { id: "ja", name: "Japanese", native: "日本語", strings: { AttachPhoto: "写真", Copy: "コピー" } },
  {
    id: "zh-hans",
    name: "Chinese (Simplified)",
    native: "简体中文",
    strings: { AttachPhoto: "图片", Copy: "复制" },
  },
  {
    id: "zh-hant",
    name: "Chinese (Traditional)",
    native: "繁體中文",
    strings: { AttachPhoto: "圖片", Copy: "複製" },
  },
];

/**
 * The totals are fixed numbers that make each pack look fully translated; only the local count is
 * taken from the strings that are there. "zh-hans" and "zh-hant" both get the plural code "zh".
 */
const infoOf = ({ id, name, native, isRtl = false, strings = {} }: Pack): td.languagePackInfo => ({
  "@type": "languagePackInfo",
  id,
  base_language_pack_id: "",
  name,
  native_name: native,
  plural_code: id.slice(0, 2),
  is_official: true,
  is_rtl: isRtl,
  is_beta: false,
  is_installed: false,
  total_string_count: 9_000,
  translated_string_count: 9_000,
  local_string_count: Object.keys(strings).length,
  translation_url: `https://translations.telegram.org/${id}/`,
});

/**
 * Refuses an unknown id, so the callers can use the pack without a check.
 */
const packOf = (id: string) =>
  packs.find((pack) => pack.id === id) ?? refuse(400, "Language pack ID is invalid");

/**
 * Gives an entry in any case. "Copy" from the German pack is an ordinary value, "Kopieren", while
 * "AttachGif" from it comes back as deleted, under the key that was asked for.
 */
const stringOf = (pack: Pack, key: string): td.languagePackString => {
  const value = pack.strings?.[key];
  return {
    "@type": "languagePackString",
    key,
    value:
      value === undefined
        ? { "@type": "languagePackStringValueDeleted" }
        : { "@type": "languagePackStringValueOrdinary", value },
  };
};

/**
 * Country code to calling code, without the plus. Two countries can share a calling code, as US
 * and CA share "1", so it can't be turned round into a lookup by number. The order here is the
 * order of the answer.
 */
const countries: Readonly<Record<string, string>> = {
  AT: "43",
  AU: "61",
  BE: "32",
  BR: "55",
  CA: "1",
  CH: "41",
  CN: "86",
  CZ: "420",
  DE: "49",
  DK: "45",
  EG: "20",
  ES: "34",
  FI: "358",
  FR: "33",
  GB: "44",
  GR: "30",
  HU: "36",
  IE: "353",
  IL: "972",
  IN: "91",
  IR: "98",
  IT: "39",
  JP: "81",
  KE: "254",
  KR: "82",
  KZ: "7",
  MX: "52",
  NG: "234",
  NL: "31",
  NO: "47",
  PL: "48",
  PT: "351",
  SA: "966",
  SE: "46",
  TR: "90",
  UA: "380",
  US: "1",
  ZA: "27",
};

export const languageRequests = server({
  getLocalizationTargetInfo: () => ({
    "@type": "localizationTargetInfo",
    language_packs: packs.map(infoOf),
  }),

  getLanguagePackStrings(_, { language_pack_id, keys }) {
    const pack = packOf(language_pack_id);
    // No keys means all strings that the pack has. With keys, the answer has one entry for each,
    // in the order asked, including those that the pack lacks.
    const wanted = keys.length > 0 ? keys : Object.keys(pack.strings ?? {});
    return { "@type": "languagePackStrings", strings: wanted.map((key) => stringOf(pack, key)) };
  },

  getCountries() {
    // Supplies the names, so the table needs only the codes. They are in English whatever language
    // the app uses, which is why `name` and `english_name` are the same.
    const names = new Intl.DisplayNames("en", { type: "region" });
    return {
      "@type": "countries",
      countries: Object.entries(countries).map(([country_code, code]) => ({
        "@type": "countryInfo",
        country_code,
        name: names.of(country_code) ?? country_code,
        english_name: names.of(country_code) ?? country_code,
        is_hidden: false,
        calling_codes: [code],
      })),
    };
  },
});
