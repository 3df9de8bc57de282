import { lastingTimeText } from "../l10n/markedTimeText.ts";
import type { FormattedText } from "./parse/text/FormattedText.ts";

/** A text for previews and copies, with the times that its writer marked as the reader's clock has them. */
export function withReadersTimes(formatted: FormattedText): FormattedText {
  const times = formatted.entities
    .filter(({ time }) => time?.formatting_type)
    .toSorted((a, b) => a.offset - b.offset);
  if (times.length === 0) return formatted;
  let text = "";
  let copied = 0;
  /** What became of each: its place in the old text and in the new one. */
  const places: { from: number; to: number; start: number; end: number }[] = [];
  for (const { offset, length, time } of times) {
    // One may lie within another.
    if (offset < copied) continue;
    text += formatted.text.slice(copied, offset);
    copied = offset + length;
    const start = text.length;
    text += lastingTimeText(time!, formatted.text.slice(offset, copied));
    places.push({ from: offset, to: copied, start, end: text.length });
  }
  text += formatted.text.slice(copied);

  // What covers a part of a time covers all of it.
  const moved = (position: number, isEnd: boolean) => {
    const last = places.findLast(({ from }) => from < position);
    if (!last) return position;
    if (position >= last.to) return last.end + position - last.to;
    return isEnd ? last.end : last.start;
  };
  const entities = formatted.entities.map((entity) => {
    const offset = moved(entity.offset, false);
    return { ...entity, offset, length: moved(entity.offset + entity.length, true) - offset };
  });
  return { text, entities };
}
