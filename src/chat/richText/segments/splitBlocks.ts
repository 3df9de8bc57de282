import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";

/** A part of a text that is drawn as a view of its own: running text, or the block of an entity. */
export interface TextPart {
  readonly start: number;
  readonly end: number;
  /** What the part is, such as a quote or a table. */
  readonly block?: MessageTextEntity;
}

/**
 * Running text and blocks from `start` to `end`, from top to bottom. A block that begins inside an earlier one only gives
 * its rest.
 */
export function splitBlocks(
  text: string,
  blocks: readonly MessageTextEntity[],
  start = 0,
  end = text.length,
): readonly TextPart[] {
  if (blocks.length === 0) return [{ start, end }];
  const parts: TextPart[] = [];
  let at = start;
  const addText = (to: number) => {
    const words = text.slice(at, to);
    // The line break between text and block is the block's own edge, with an empty line if there is one.
    const before = at > start ? /^(?:[^\S\n]*\n){0,2}/.exec(words)![0].length : 0;
    const after = to < end ? /(?:\n[^\S\n]*){0,2}$/.exec(words.slice(before))![0].length : 0;
    if (words.trim() !== "") parts.push({ start: at + before, end: to - after });
  };
  // What is around another one comes first.
  const ordered = blocks.toSorted((a, b) => a.offset - b.offset || b.length - a.length);
  for (const block of ordered) {
    const from = Math.max(at, block.offset);
    const to = Math.min(block.offset + block.length, end);
    if (to <= from) continue;
    addText(from);
    parts.push({ start: from, end: to, block });
    at = to;
  }
  addText(end);
  return parts;
}
