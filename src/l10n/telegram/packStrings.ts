import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

/** Plural forms from the one that fits most counts to the one that fits fewest. */
const pluralForms = ["other_value", "many_value", "few_value", "two_value", "one_value", "zero_value"];

/** The text of a pack's string; null for a deleted one. */
function packStringValue(value: TdObject): string | null {
  const type = value["@type"];
  const forms =
    type === "languagePackStringValueOrdinary"
      ? ["value"]
      : type === "languagePackStringValuePluralized"
        ? pluralForms
        : [];
  for (const form of forms) {
    const text = value[form];
    if (typeof text === "string") return text;
  }
  return null;
}

/** Key and text of each string in a "languagePackStrings" or an update; null marks a deleted one. */
export function readPackStrings(object: TdObject): [key: string, text: string | null][] {
  const strings: [string, string | null][] = [];
  for (const entry of TdJson.objects(object, "strings") ?? []) {
    if (typeof entry.key !== "string") continue;
    const value = TdJson.obj(entry, "value");
    strings.push([entry.key, value ? packStringValue(value) : null]);
  }
  return strings;
}
