/** A piece that was cut out of a text, without the halves of characters that the cuts may have left at its ends. */
export function wholeCharacters(piece: string): string {
  return piece.replace(/^[\udc00-\udfff]|[\ud800-\udbff]$/g, "");
}
