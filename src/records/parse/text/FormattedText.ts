import type { MessageTextEntity } from "../../MessageTextEntity.ts";

/** A plain text with its formatting. */
export interface FormattedText {
  readonly text: string;
  readonly entities: readonly MessageTextEntity[];
}
