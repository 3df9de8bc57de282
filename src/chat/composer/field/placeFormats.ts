import type { TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { endOf, startOf } from "../../model/sending/composedText.ts";
import type { EntityType } from "../text/ComposerEntity.ts";
import { findPieces } from "./findPieces.ts";

/** A piece of formatted text. What several pieces have in common is one object. */
export interface TextPiece {
  readonly text: string;
  readonly formats: readonly EntityType[];
}

/** The formatting of the pieces, for the same text as the browser or another program wrote it down. */
export function placeFormats(text: string, pieces: readonly TextPiece[]): readonly TextEntityInput[] {
  if (pieces.every(({ formats }) => formats.length === 0)) return [];
  const entities: TextEntityInput[] = [];
  /** The latest part of each. */
  const parts = new Map<EntityType, number>();
  const places = findPieces(
    text,
    pieces.map((piece) => piece.text),
  );
  pieces.forEach(({ formats }, index) => {
    const [offset, end] = [places[index]!.at(0), places[index]!.at(-1)];
    if (offset === undefined || end === undefined) return;
    for (const type of formats) {
      const known = entities[parts.get(type) ?? -1];
      // An entity is cut up by others that begin or end in it.
      const isSame = known && text.slice(endOf(known), offset).trim() === "";
      const start = isSame ? startOf(known) : startFor(type, text, offset);
      if (!isSame) parts.set(type, entities.length);
      entities[parts.get(type)!] = { "@type": "textEntity", offset: start, length: end + 1 - start, type };
    }
  });
  return entities;
}

/** Telegram cuts off what stands before a text and its formatting: code needs its first line's indentation. */
function startFor({ "@type": name }: EntityType, text: string, offset: number): number {
  if (name !== "textEntityTypePre" && name !== "textEntityTypePreCode") return offset;
  return offset - /[^\S\n]*$/.exec(text.slice(0, offset))![0].length;
}
