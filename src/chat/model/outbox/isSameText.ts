/** TDLib trims texts and changes some of their blanks. */
export function isSameText(one: string, other: string): boolean {
  const bare = (text: string) => text.replace(/[\s\p{C}]/gu, "");
  return bare(one) === bare(other);
}
