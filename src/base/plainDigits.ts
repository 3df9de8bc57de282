/** The zeros of the scripts in which people type numbers: Arabic, Persian, Devanagari, and wide as from a Japanese keyboard. */
const zeros = [0x660, 0x6f0, 0x966, 0xff10];

/** Only the digits of a text, as machines write them. */
export function plainDigits(text: string): string {
  return Array.from(text, digitOf).join("");
}

function digitOf(character: string): string {
  if (/^[0-9]$/.test(character)) return character;
  const code = character.codePointAt(0)!;
  const zero = zeros.find((start) => code >= start && code < start + 10);
  return zero === undefined ? "" : String(code - zero);
}
