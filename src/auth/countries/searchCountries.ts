import { plainDigits } from "../../base/plainDigits.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { Country } from "./Country.ts";
import { usualNames } from "./usualNames.ts";

/** Countries by name in the program's language or their own, by region code or calling code. */
export function searchCountries(query: string): Country[] {
  const wanted = withoutCaseAndAccents(query.trim());
  const countries = Country.sorted();
  if (wanted === "") return countries;
  const digits = plainDigits(wanted);
  return countries.filter(
    (country) =>
      withoutCaseAndAccents(AppStrings.t(country.nameKey)).includes(wanted) ||
      localName(country).includes(wanted) ||
      usualNamesOf(country).some((name) => name.startsWith(wanted)) ||
      country.isoCode.toLowerCase().includes(wanted) ||
      (digits !== "" && country.dialCode.includes(digits)),
  );
}

const englishNames = new Intl.DisplayNames("en", { type: "region" });
const localNames = new Map<string, string>();

/** The name that the country's people use, in the language that most of them speak, made for comparing. */
function localName({ isoCode }: Country): string {
  let name = localNames.get(isoCode);
  if (name === undefined) {
    const { language, script } = new Intl.Locale(`und-${isoCode}`).maximize();
    const names = new Intl.DisplayNames(`${language}-${script}`, { type: "region" });
    name = withoutCaseAndAccents(names.of(isoCode) ?? "");
    localNames.set(isoCode, name);
  }
  return name;
}

function usualNamesOf({ isoCode }: Country): readonly string[] {
  return [...(usualNames[isoCode] ?? []), englishNames.of(isoCode) ?? ""].map(withoutCaseAndAccents);
}

/** Only the accents of European scripts go: in others such marks make another letter. */
function withoutCaseAndAccents(text: string): string {
  return text
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .toLowerCase();
}
