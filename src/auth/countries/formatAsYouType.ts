import { AsYouType } from "libphonenumber-js/max";

/** An international number as far as it is typed, grouped as its country does; "+" when it is empty. */
export function formatAsYouType(text: string): string {
  const digits = text.replace(/[^0-9]/g, "");
  return digits === "" ? "+" : new AsYouType().input(`+${digits}`).trim();
}
