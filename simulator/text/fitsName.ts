/** The words of a name as TDLib compares them: it knows accents, but not letters such as "ø" or "ß". */
const wordsOf = (text: string): string[] =>
  text
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .normalize("NFC")
    .toLowerCase()
    .split(/[^\p{L}\p{N}\p{M}]+/u)
    .filter(Boolean);

/** Whether TDLib finds somebody: words of their name have to begin like all those that are looked for. */
export function fitsName(name: string, query: string): boolean {
  const words = wordsOf(name);
  const wanted = wordsOf(query);
  return wanted.length > 0 && wanted.every((part) => words.some((word) => word.startsWith(part)));
}
