const letters = new Intl.Segmenter();

/** As a reader counts them: an emoji made of several characters is one. */
export const letterCount = (value: string) => [...letters.segment(value)].length;

/** What is left of a changed text. One that was too long already may stay so, but can't grow. */
export function withinLimit(next: string, before: string, limit = Number.POSITIVE_INFINITY): string {
  const most = Math.max(limit, letterCount(before));
  if (letterCount(next) <= most) return next;
  return [...letters.segment(next)]
    .slice(0, most)
    .map(({ segment }) => segment)
    .join("");
}
