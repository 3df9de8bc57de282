/** The phone number that a text consists of, with its country's code; undefined for any other text. */
export function phoneNumberOf(text: string): string | undefined {
  if (!/^\+?[\d\s().\-/]+$/.test(text)) return undefined;
  const digits = text.replace(/\D/g, "").replace(/^00/, "");
  return digits.length >= 7 && digits.length <= 15 ? `+${digits}` : undefined;
}
