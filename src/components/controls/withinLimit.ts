const letters = new Intl.Segmenter();

/** As a reader counts them: an emoji made of several characters is one. */
export const letterCount = (value: string) => [...letters.segment(value)].length;
/** As Telegram counts them. */
export const characterCount = (value: string) => [...value].length;

interface Change {
  readonly before: string;
  readonly next: string;
  /** Where the caret stands after it. */
  readonly caret?: number;
}

/**
 * As much of what was typed or pasted as there is room for; everything around it stays. A text that was too long already
 * may stay so, but can't grow.
 */
export function withinLimit(
  { before, next, caret = next.length }: Change,
  limit = Number.POSITIVE_INFINITY,
  count = letterCount,
): { readonly text: string; readonly caret: number } {
  const most = Math.max(limit, count(before));
  const rest = next.slice(caret);
  const typed = [...letters.segment(next.slice(0, caret))].map(({ segment }) => segment);
  let start = 0;
  while (typed[0] && before.startsWith(typed[0], start)) start += typed.shift()!.length;
  for (;;) {
    const head = next.slice(0, start) + typed.join("");
    if (typed.length === 0 || count(head + rest) <= most) return { text: head + rest, caret: head.length };
    typed.pop();
  }
}
