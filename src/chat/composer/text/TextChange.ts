import { type ComposerEntity, endOf, entity } from "./ComposerEntity.ts";

/** [start, oldEnd) of the old text became [start, newEnd) of the new one. */
export interface TextChange {
  readonly start: number;
  readonly oldEnd: number;
  readonly newEnd: number;
}

/**
 * What was changed between two texts. A change that could lie in several places, such as a letter typed
 * beside the same letter, ended at the caret.
 */
export function findChange(before: string, after: string, caret = after.length): TextChange {
  let oldEnd = before.length;
  let newEnd = after.length;
  const skipEqualEnd = (limit: number, start: number) => {
    while (newEnd > limit && oldEnd > start && newEnd > start && before[oldEnd - 1] === after[newEnd - 1]) {
      oldEnd -= 1;
      newEnd -= 1;
    }
  };
  skipEqualEnd(caret, 0);
  let start = 0;
  while (start < oldEnd && start < newEnd && before[start] === after[start]) start += 1;
  skipEqualEnd(0, start);

  const splits = (text: string, at: number) => isHighSurrogate(text, at - 1) && isLowSurrogate(text, at);
  if (splits(before, start) || splits(after, start)) start -= 1;
  if (splits(before, oldEnd) || splits(after, newEnd)) {
    oldEnd += 1;
    newEnd += 1;
  }
  return { start, oldEnd, newEnd };
}

const isHighSurrogate = (text: string, at: number) => (text.charCodeAt(at) & 0xfc00) === 0xd800;
const isLowSurrogate = (text: string, at: number) => (text.charCodeAt(at) & 0xfc00) === 0xdc00;

/** Another name is another person's, or nobody's; so it is with times. */
const namedThings: ReadonlySet<unknown> = new Set(["textEntityTypeMentionName", "textEntityTypeDateTime"]);

/** Moves formatting along with a change: what is typed inside a range belongs to it, at its edges not. */
export function moved(entities: readonly ComposerEntity[], change: TextChange): ComposerEntity[] {
  const { start, oldEnd, newEnd } = change;
  const growth = newEnd - oldEnd;
  const result: ComposerEntity[] = [];
  for (const one of entities) {
    if (endOf(one) <= start) result.push(one);
    else if (one.offset >= oldEnd) result.push({ ...one, offset: one.offset + growth });
    else if (!namedThings.has(one.type["@type"])) {
      const from = one.offset < start ? one.offset : newEnd;
      const to = endOf(one) > oldEnd ? endOf(one) + growth : start;
      if (from < to) result.push(entity(from, to, one.type));
    }
  }
  return result;
}
