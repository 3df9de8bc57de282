import type { textEntity$Input } from "../../../../protocol/generated/td.ts";

/** Formatting as TDLib takes it in a request. Offsets count UTF-16 code units. */
export type TextEntityInput = textEntity$Input;

/** TDLib's types of formatting that say everything by their name. */
export const plainFormats: ReadonlySet<unknown> = new Set([
  "textEntityTypeBold",
  "textEntityTypeItalic",
  "textEntityTypeUnderline",
  "textEntityTypeStrikethrough",
  "textEntityTypeSpoiler",
  "textEntityTypeCode",
  "textEntityTypePre",
  "textEntityTypeBlockQuote",
  "textEntityTypeExpandableBlockQuote",
]);

/** A text as it is edited and sent; custom emoji stand in it as their ordinary emoji, with an entity. */
export interface ComposedText {
  readonly text: string;
  readonly entities: readonly TextEntityInput[];
}

export const emptyText: ComposedText = Object.freeze({ text: "", entities: Object.freeze([]) });
