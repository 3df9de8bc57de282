import type * as td from "../../../protocol/generated/td.ts";

/** The text of a pack's string, for plurals in the form that fits most counts; null for a deleted one. */
function packStringValue(value: td.LanguagePackStringValue): string | null {
  switch (value["@type"]) {
    case "languagePackStringValueOrdinary":
      return value.value;
    case "languagePackStringValuePluralized":
      return value.other_value;
    default:
      return null;
  }
}

/** Key and text of each string; null marks a deleted one. */
export function readPackStrings(
  strings: readonly td.languagePackString[],
): [key: string, text: string | null][] {
  return strings.map(({ key, value }) => [key, packStringValue(value)]);
}
