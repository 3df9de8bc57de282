import type { TextEntityInput } from "../../model/records/TextEntityInput.ts";

/** TDLib's type object, with what belongs to it: a link's address, a mention's user. */
export type EntityType = NonNullable<TextEntityInput["type"]>;

/** Formatting without anything beside its name, as a button can switch it. */
export type PlainFormat =
  | "textEntityTypeBold"
  | "textEntityTypeItalic"
  | "textEntityTypeUnderline"
  | "textEntityTypeStrikethrough"
  | "textEntityTypeSpoiler"
  | "textEntityTypeCode"
  | "textEntityTypePre"
  | "textEntityTypeBlockQuote";

/** One formatted range of the controller's text. */
export interface ComposerEntity {
  readonly offset: number;
  readonly length: number;
  readonly type: EntityType;
}

export const endOf = ({ offset, length }: ComposerEntity): number => offset + length;

export function entity(start: number, end: number, type: EntityType): ComposerEntity {
  return { offset: start, length: end - start, type };
}

/** Joins ranges of the same formatting that overlap or touch. */
export function merged(entities: readonly ComposerEntity[]): readonly ComposerEntity[] {
  if (entities.length < 2) return entities;
  const groups = new Map<string, ComposerEntity[]>();
  for (const one of entities) {
    const key = Object.values(one.type).join("\n");
    const group = groups.get(key);
    if (group) group.push(one);
    else groups.set(key, [one]);
  }
  return [...groups.values()].flatMap(joinTouching);
}

function joinTouching(group: ComposerEntity[]): ComposerEntity[] {
  const result: ComposerEntity[] = [];
  for (const next of group.sort((a, b) => a.offset - b.offset)) {
    const last = result.at(-1);
    if (!last || endOf(last) < next.offset) result.push(next);
    else if (endOf(last) < endOf(next))
      result[result.length - 1] = entity(last.offset, endOf(next), last.type);
  }
  return result;
}

/** Takes the range out of an entity: what is left before and after it. */
export function without(one: ComposerEntity, start: number, end: number): ComposerEntity[] {
  const parts: ComposerEntity[] = [];
  if (one.offset < start) parts.push(entity(one.offset, Math.min(start, endOf(one)), one.type));
  if (endOf(one) > end) parts.push(entity(Math.max(end, one.offset), endOf(one), one.type));
  return parts;
}

export function covers(entities: readonly ComposerEntity[], start: number, end: number): boolean {
  let reached = start;
  for (const one of [...entities].sort((a, b) => a.offset - b.offset)) {
    if (one.offset > reached) break;
    reached = Math.max(reached, endOf(one));
  }
  return reached >= end;
}
