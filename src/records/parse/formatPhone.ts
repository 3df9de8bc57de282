import { parsePhoneNumberFromString } from "libphonenumber-js/max";

/** A phone number in international form; empty when the text has no digits. */
export function formatPhone(phone: string | undefined): string {
  const digits = phone?.replace(/\D/g, "");
  if (!digits) return "";
  return parsePhoneNumberFromString(`+${digits}`)?.formatInternational() ?? `+${digits}`;
}
