import { AsYouType } from "libphonenumber-js/max";

import { plainDigits } from "../../base/plainDigits.ts";
/** An international number as far as it is typed, grouped as its country does; "+" when it is empty. */
export function formatAsYouType(text: string): string {
  const digits = plainDigits(text);
  return digits === "" ? "+" : new AsYouType().input(`+${digits}`).trim();
}
