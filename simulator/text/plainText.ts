/*
 * Wraps a string as formatted text without looking for entities.
 */
import type * as td from "../../protocol/generated/td.ts";

export const plainText = (text: string): td.formattedText => ({
  "@type": "formattedText",
  text,
  entities: [],
});
