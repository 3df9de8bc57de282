/** Whoever sees the row reads about a line of it, and nobody listens to a whole post on the way to the next chat. */
const longest = 120;

export function heardBeginning(text: string): string {
  // No half of an emoji.
  return text.length > longest ? `${text.slice(0, longest).replace(/[\ud800-\udbff]$/, "")}…` : text;
}
