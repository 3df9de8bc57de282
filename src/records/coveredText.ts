import type { MessageTextEntity } from "./MessageTextEntity.ts";

/** A text for where nothing can be tapped open: its spoilers stay covered. */
export function coveredText(text: string, entities: readonly MessageTextEntity[]): string {
  return entities
    .filter(({ type }) => type === "textEntityTypeSpoiler")
    .toSorted((a, b) => b.offset - a.offset)
    .reduce((rest, { offset, length }) => `${rest.slice(0, offset)}•••${rest.slice(offset + length)}`, text);
}
