import type { MessageTextEntity } from "../../MessageTextEntity.ts";

/** A plain text with its formatting. */
export interface FormattedText {
  readonly text: string;
  readonly entities: readonly MessageTextEntity[];
}

/** Cuts the end of a text, and the entities with it. */
export function trimFormattedEnd({ text, entities }: FormattedText): FormattedText {
  const trimmed = text.trimEnd();
  return {
    text: trimmed,
    entities: entities
      .filter((entity) => entity.offset < trimmed.length)
      .map((entity) =>
        entity.offset + entity.length > trimmed.length
          ? { ...entity, length: trimmed.length - entity.offset }
          : entity,
      ),
  };
}
