/** Control characters, places for hyphens and breaks, marks of programs, and what only the font of a page knows. */
const unseen = /(?!\n)[\p{Cc}\p{Co}\p{Cs}\u00ad\u200b\u202a-\u202e\u2060\ufeff\ufffc]/gu;

/**
 * A text of another program as it looks there. Telegram would take a tab for one blank, and join what stands around some
 * line breaks.
 */
export function seenText(text: string): string {
  return (
    text
      .replace(/\r\n?|[\v\f\x85\u2028\u2029]/g, "\n")
      .replace(/\t/g, "    ")
      .replace(/\xa0/g, " ")
      // Offices have their bullets in a font of their own.
      .replace(/[\uf0a7\uf0b7]/g, "•")
      .replace(unseen, "")
  );
}
