const digit = /^\p{Nd}$/u;

/** What a digit of any script stands for; undefined for other characters. */
export function digitValue(character: string): number | undefined {
  if (!digit.test(character)) return undefined;
  const code = character.codePointAt(0)!;
  // The ten digits of a script follow each other, and nothing that is one stands before them.
  let value = 0;
  while (value < 9 && digit.test(String.fromCodePoint(code - value - 1))) value += 1;
  return value;
}
