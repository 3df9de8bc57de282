import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";

/** A stretch of text with the same formatting from end to end. */
export interface TextSegment {
  readonly start: number;
  readonly end: number;
  /** What covers it, in the order of the text. */
  readonly entities: readonly MessageTextEntity[];
  /** The one custom emoji that stands in place of the stretch. */
  readonly customEmojiId?: bigint;
  /** The stretch names this time. */
  readonly time?: MessageTextEntity["time"];
}

/** No honest text nests deeper, and a thousand entities across each other must not hold up the program. */
const deepest = 20;

const none: readonly MessageTextEntity[] = [];

interface Mark {
  readonly start: number;
  readonly end: number;
  readonly entity: MessageTextEntity;
}

/** Cuts [start, end) wherever formatting begins or ends. What reaches outside is cut off. */
export function splitSegments(
  entities: readonly MessageTextEntity[],
  start: number,
  end: number,
): readonly TextSegment[] {
  if (start >= end) return [];
  const marks = marksWithin(entities, start, end);
  if (marks.length === 0) return [{ start, end, entities: none }];

  const whole = wholeMarks(marks);
  const cuts = cutsOf(marks, whole, start, end);
  const segments: TextSegment[] = [];
  let open: Mark[] = [];
  let next = 0;
  for (let index = 0; index + 1 < cuts.length; index++) {
    const from = cuts[index]!;
    const to = cuts[index + 1]!;
    while (next < marks.length && marks[next]!.start <= from) open.push(marks[next++]!);
    open = open.filter((mark) => mark.end > from).slice(-deepest);
    segments.push({
      start: from,
      end: to,
      entities: open.filter((mark) => mark.end >= to).map((mark) => mark.entity),
      customEmojiId: whole.get(from)?.entity.customEmojiId,
      time: whole.get(from)?.entity.time,
    });
  }
  return segments;
}

function marksWithin(entities: readonly MessageTextEntity[], start: number, end: number): Mark[] {
  const marks: Mark[] = [];
  for (const entity of entities) {
    const from = Math.max(entity.offset, start);
    const to = Math.min(entity.offset + entity.length, end);
    if (from < to) marks.push({ start: from, end: to, entity });
  }
  return marks.sort((a, b) => a.entity.offset - b.entity.offset);
}

/**
 * Custom emoji and times, which something else is drawn for, by where they start. Of several that overlap, the first is
 * drawn.
 */
function wholeMarks(marks: readonly Mark[]): Map<number, Mark> {
  const found = new Map<number, Mark>();
  let free = 0;
  for (const mark of marks) {
    const { customEmojiId, time, length } = mark.entity;
    const isWhole = mark.end - mark.start === length;
    if (!(customEmojiId || time) || !isWhole || mark.start < free) continue;
    found.set(mark.start, mark);
    free = mark.end;
  }
  return found;
}

function cutsOf(
  marks: readonly Mark[],
  whole: ReadonlyMap<number, Mark>,
  start: number,
  end: number,
): number[] {
  const cuts = new Set([start, end]);
  for (const mark of marks) cuts.add(mark.start).add(mark.end);
  const sorted = [...cuts].sort((a, b) => a - b);
  if (whole.size === 0) return sorted;
  let wholeEnd = start;
  return sorted.filter((cut) => {
    if (cut < wholeEnd) return false;
    wholeEnd = whole.get(cut)?.end ?? wholeEnd;
    return true;
  });
}
