import type { StringParams } from "./fillIn.ts";
import { fillIn } from "./fillIn.ts";
import { type Locale, localeToTag } from "./Locale.ts";
import { lookUp } from "./stringTables.ts";
import { type AppLocaleOption, type LocaleKey, optionFor } from "./supportedLocales.ts";
import type { TextKey } from "./texts/defineTexts.ts";

/** A key of the texts. Any other text is taken too and comes back as it is, as names of fonts do. */
export type AnyKey = TextKey | (string & {});

/** A key that stands in the code has to exist; what is only known while running may be any text. */
type CheckedKey<K extends string> = string extends K ? K : never;

/** Finds a text. The first form spares the compiler a comparison of all keys with all keys. */
export interface FindText {
  (key: TextKey, params?: StringParams): string;
  <K extends string>(key: CheckedKey<K>, params?: StringParams): string;
}

/** The program's texts in one language. */
export class AppLocalizations {
  readonly locale: Locale;
  readonly localeKey: LocaleKey;
  /** The language tag, for the platform's `Intl`. */
  readonly tag: string;
  private readonly plurals: Intl.PluralRules;
  private readonly counts: Intl.NumberFormat;

  constructor(locale: Locale) {
    const option: AppLocaleOption = optionFor(locale);
    this.locale = option.locale;
    this.localeKey = option.key;
    this.tag = localeToTag(option.locale);
    this.plurals = new Intl.PluralRules(this.tag);
    this.counts = new Intl.NumberFormat(this.tag);
  }

  readonly t: FindText = (key: string, params?: StringParams): string => {
    const text = lookUp(this.localeKey, key) ?? key;
    if (!params) return typeof text === "string" ? text : text.other;
    const { value1 } = params;
    const isCount = typeof value1 === "number" && isCounting(key);
    const values = isCount ? { ...params, value1: this.counts.format(value1) } : params;
    if (typeof text === "string") return fillIn(text, values);
    return fillIn(this.countsAsOne(value1) ? text.one : text.other, values);
  };

  private countsAsOne(count: string | number | undefined): boolean {
    if (count === undefined || !/^\d+$/.test(String(count))) return false;
    return this.plurals.select(Number(count)) === "one";
  }
}

/** The English text tells, since many languages have one form for all counts. */
const isCounting = (key: string) => typeof lookUp("en", key) === "object";
