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

  constructor(locale: Locale) {
    const option: AppLocaleOption = optionFor(locale);
    this.locale = option.locale;
    this.localeKey = option.key;
    this.tag = localeToTag(option.locale);
    this.plurals = new Intl.PluralRules(this.tag);
  }

  readonly t: FindText = (key: string, params?: StringParams): string => {
    const text = lookUp(this.localeKey, key) ?? key;
    if (typeof text === "string") return params ? fillIn(text, params) : text;
    const isOne = params !== undefined && this.countsAsOne(params.value1);
    return fillIn(isOne ? text.one : text.other, params ?? {});
  };

  private countsAsOne(count: string | number | undefined): boolean {
    if (count === undefined || !/^\d+$/.test(String(count))) return false;
    return this.plurals.select(Number(count)) === "one";
  }
}
