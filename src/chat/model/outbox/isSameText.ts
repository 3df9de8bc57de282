/** TDLib trims texts, changes some of their blanks, and drops three accents: the ring of an "å" made of two characters, too. */
export function isSameText(one: string, other: string): boolean {
  const bare = (text: string) => text.replace(/[\s\p{C}]|\u030a|\u0333|\u033f/gu, "");
  return bare(one) === bare(other);
}
