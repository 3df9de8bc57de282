import { digitValue } from "./digitValue.ts";

/** Only the digits of a text, as machines write them: people type numbers in many scripts. */
export function plainDigits(text: string): string {
  return Array.from(text, (character) => digitValue(character) ?? "").join("");
}
