import { parsePhoneNumberFromString } from "libphonenumber-js/max";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import { countryRows } from "./countryRows.ts";

/** The likelier of the countries that share a calling code. */
const preferredByDialCode: Readonly<Record<string, string>> = { "1": "US", "7": "RU" };

const regionalIndicatorOffset = 127397;

/** A country or region with its international calling code. */
export class Country {
  static readonly all: readonly Country[] = countryRows
    .trim()
    .split(/,\s*/)
    .map((row) => new Country(row.slice(0, 2), row.slice(3)));

  private constructor(
    /** Two upper-case letters. */
    readonly isoCode: string,
    /** Digits without "+". */
    readonly dialCode: string,
  ) {}

  /** The key of the country's name. */
  get nameKey(): string {
    return `country${this.isoCode}`;
  }

  get flag(): string {
    const letters = [...this.isoCode].map((letter) => letter.charCodeAt(0) + regionalIndicatorOffset);
    return String.fromCodePoint(...letters);
  }

  /** All countries by their name in the program's language. */
  static sorted(): Country[] {
    const named = Country.all.map((country) => ({ country, name: AppStrings.t(country.nameKey) }));
    const { compare } = new Intl.Collator(currentLocalization.value.tag);
    return named.sort((a, b) => compare(a.name, b.name)).map(({ country }) => country);
  }

  /** The country that a number belongs to, given as digits from the calling code on. */
  static match(digits: string): Country | null {
    const prefixed = Country.all.filter((country) => digits.startsWith(country.dialCode));
    const longest = Math.max(...prefixed.map((country) => country.dialCode.length));
    const candidates = prefixed.filter((country) => country.dialCode.length === longest);
    const [first] = candidates;
    if (!first || candidates.length === 1) return first ?? null;
    return (
      Country.matchByMetadata(digits, candidates) ??
      Country.byIso(preferredByDialCode[first.dialCode], candidates) ??
      first
    );
  }

  /** Countries that share a calling code are told apart by the digits after it. */
  private static matchByMetadata(digits: string, candidates: readonly Country[]): Country | null {
    if (digits.length <= (candidates[0]?.dialCode.length ?? 0)) return null;
    const region = parsePhoneNumberFromString(`+${digits}`)?.country;
    return (
      Country.byIso(region, candidates) ?? (/^7[67]/.test(digits) ? Country.byIso("KZ", candidates) : null)
    );
  }

  private static byIso(isoCode: string | undefined, countries: readonly Country[]): Country | null {
    return countries.find((country) => country.isoCode === isoCode) ?? null;
  }
}
