import type { MessageTextEntity } from "./MessageTextEntity.ts";
import { withReadersTimes } from "./withReadersTimes.ts";

/** A text for where nothing can be tapped open: its spoilers stay covered. */
export function coveredText(source: string, marked: readonly MessageTextEntity[]): string {
  const { text, entities } = withReadersTimes({ text: source, entities: marked });
  const spoilers = entities
    .filter(({ type }) => type === "textEntityTypeSpoiler")
    .toSorted((a, b) => a.offset - b.offset);
  let shown = "";
  let end = 0;
  for (const { offset, length } of spoilers) {
    // One may lie within another.
    if (offset >= end) shown += `${text.slice(end, offset)}•••`;
    end = Math.max(end, offset + length);
  }
  return shown + text.slice(end);
}
