import type { FormattedText } from "./FormattedText.ts";

/** A part of a text, and what it becomes. */
export interface TextReplacement {
  readonly start: number;
  readonly end: number;
  readonly by: string;
}

/** Writes other words for parts of a text, given in their order. What covered a bit of one then covers all of it. */
export function replaceParts(
  { text, entities }: FormattedText,
  replacements: readonly TextReplacement[],
): FormattedText {
  if (replacements.length === 0) return { text, entities };
  let shown = "";
  let copied = 0;
  /** Where the new words of each are. */
  const places = replacements.map(({ start, end, by }) => {
    shown += text.slice(copied, start);
    copied = end;
    const place = { start: shown.length, end: shown.length + by.length };
    shown += by;
    return place;
  });
  shown += text.slice(copied);

  const moved = (position: number, isEnd: boolean) => {
    const last = countBefore(replacements, position) - 1;
    if (last < 0) return position;
    const { end } = replacements[last]!;
    const place = places[last]!;
    if (position >= end) return place.end + position - end;
    return isEnd ? place.end : place.start;
  };
  return {
    text: shown,
    entities: entities.flatMap((entity) => {
      const offset = moved(entity.offset, false);
      const length = moved(entity.offset + entity.length, true) - offset;
      return length > 0 ? [{ ...entity, offset, length }] : [];
    }),
  };
}

/** How many of them begin before the position. */
function countBefore(replacements: readonly TextReplacement[], position: number): number {
  let low = 0;
  let high = replacements.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (replacements[middle]!.start < position) low = middle + 1;
    else high = middle;
  }
  return low;
}
