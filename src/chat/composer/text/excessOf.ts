/** How many characters a text has more than Telegram takes. */
export function excessOf(text: string, most: number): number {
  // Each of them takes one or two of the text's own units.
  return text.length <= most ? 0 : Math.max(0, [...text.trim()].length - most);
}
