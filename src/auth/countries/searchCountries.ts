import { NameQuery } from "../../base/names/NameQuery.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { Country } from "./Country.ts";
import { usualNames } from "./usualNames.ts";

/** Countries by name in the program's language or their own, by region code or calling code. */
export function searchCountries(text: string): readonly Country[] {
  const query = new NameQuery(text);
  const digits = plainDigits(text);
  return query.find(Country.sorted(), (country) => {
    if (digits !== "" && country.dialCode.includes(digits))
      return country.dialCode.startsWith(digits) ? 3 : 1;
    const shown = Math.max(query.likeness(AppStrings.t(country.nameKey)), query.likeness(localName(country)));
    // In the middle of other names a letter or two would find half the world.
    const other = Math.max(...otherNamesOf(country).map((name) => query.likeness(name)));
    return Math.max(shown, other > 1 ? other : 0);
  });
}

const englishNames = new Intl.DisplayNames("en", { type: "region" });
const localNames = new Map<string, string>();

/** The name that the country's people use, in the language that most of them speak. */
function localName({ isoCode }: Country): string {
  let name = localNames.get(isoCode);
  if (name === undefined) {
    const { language, script } = new Intl.Locale(`und-${isoCode}`).maximize();
    name = new Intl.DisplayNames(`${language}-${script}`, { type: "region" }).of(isoCode) ?? "";
    localNames.set(isoCode, name);
  }
  return name;
}

function otherNamesOf({ isoCode }: Country): readonly string[] {
  return [isoCode, englishNames.of(isoCode) ?? "", ...(usualNames[isoCode] ?? [])];
}
