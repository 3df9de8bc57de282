/*
 * Turns the text and entities of a request into the formatted text that a message will hold.
 * Entities are checked against the text as it was given, then moved to fit the trimmed text, and
 * links found there fill the places that the given entities leave free. Offsets and lengths count
 * UTF-16 units throughout; bytes appear only in the words of errors.
 */
import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";
import { findEntities } from "./findEntities.ts";

interface Given {
  readonly text: string;
  readonly entities: readonly { readonly offset: number; readonly length: number; readonly type?: unknown }[];
}

/**
 * Whether a position falls between the two halves of a surrogate pair. At either end of the text
 * one of the codes is NaN, which fails the comparison, so the ends never count as a cut.
 */
const cutsPair = (text: string, at: number) => {
  const [before, after] = [text.charCodeAt(at - 1), text.charCodeAt(at)];
  return before >= 0xd800 && before < 0xdc00 && after >= 0xdc00 && after < 0xe000;
};

function middleOf(text: string, at: number): string {
  // Counts up to the end of the pair that was cut: for "a😀" and position 2 the slice is the whole
  // text, 1 + 4 = 5 bytes.
  const bytes = new TextEncoder().encode(text.slice(0, at + 1)).length;
  return `a middle of a UTF-16 symbol at byte offset ${bytes}`;
}

/** Takes a text that the user wrote as TDLib does: checks its entities, trims it and finds links. */
export function checkText(given: Given | undefined, mayBeEmpty = false): td.formattedText {
  const text = given?.text ?? "";
  const entities = (given?.entities ?? []) as readonly td.textEntity[];
  for (const { offset, length } of entities) {
    const end = offset + length;
    if (offset < 0) refuse(400, `Receive an entity with incorrect offset ${offset}`);
    if (length < 0) refuse(400, `Receive an entity with incorrect length ${length}`);
    const entity = `Entity beginning at UTF-16 offset ${offset}`;
    if (offset > text.length)
      refuse(400, `Entity begins after the end of the text at UTF-16 offset ${offset}`);
    if (end > text.length) refuse(400, `${entity} ends after the end of the text at UTF-16 offset ${end}`);
    if (cutsPair(text, offset)) refuse(400, `Entity begins in ${middleOf(text, offset)}`);
    if (cutsPair(text, end)) refuse(400, `${entity} ends in ${middleOf(text, end)}`);
  }
  const start = text.length - text.trimStart().length;
  const trimmed = text.trim();
  if (trimmed === "")
    return mayBeEmpty
      ? { "@type": "formattedText", text: "", entities: [] }
      : refuse(400, "Text must be non-empty");
  // Moves entities by the blanks cut from the front and clips them to what is left. In "  hi
  // there" an entity at 0 with length 4 becomes offset max(0, -2) = 0 and end min(8, 2) = 2, which
  // is "hi". One that lay wholly in the blanks, or has no type, is dropped.
  const kept = entities.flatMap((entity) => {
    const offset = Math.max(0, entity.offset - start);
    const end = Math.min(trimmed.length, entity.offset + entity.length - start);
    return end > offset && entity.type ? [{ ...entity, offset, length: end - offset }] : [];
  });
  const found = findEntities(trimmed).filter(
    (entity) =>
      !kept.some(
        (other) =>
          other.offset < entity.offset + entity.length && entity.offset < other.offset + other.length,
      ),
  );
  // At the same offset the longer entity comes first, so an outer one precedes what it encloses.
  return {
    "@type": "formattedText",
    text: trimmed,
    entities: [...kept, ...found].sort((a, b) => a.offset - b.offset || b.length - a.length),
  };
}
