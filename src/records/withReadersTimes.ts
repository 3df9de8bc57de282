import { lastingTimeText } from "../l10n/markedTimeText.ts";
import type { FormattedText } from "./parse/text/FormattedText.ts";
import { replaceParts, type TextReplacement } from "./parse/text/replaceParts.ts";

/** A text for previews and copies, with the times that its writer marked as the reader's clock has them. */
export function withReadersTimes(formatted: FormattedText): FormattedText {
  const times = formatted.entities
    .filter(({ time }) => time?.formatting_type)
    .toSorted((a, b) => a.offset - b.offset);
  if (times.length === 0) return formatted;
  const replacements: TextReplacement[] = [];
  for (const { offset: start, length, time } of times) {
    // One may lie within another.
    if (start < (replacements.at(-1)?.end ?? 0)) continue;
    const end = start + length;
    replacements.push({ start, end, by: lastingTimeText(time!, formatted.text.slice(start, end)) });
  }
  return replaceParts(formatted, replacements);
}
