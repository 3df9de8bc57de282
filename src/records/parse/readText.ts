import type { TdObject } from "../../tdlib/TdObject.ts";

/**
 * A text field, or undefined for any other value. `TdJson.str` fails on a value of the wrong kind; a parser
 * must not, or one odd message would take its whole page along.
 */
export function readText(object: TdObject | undefined, key: string): string | undefined {
  const value = object?.[key];
  return typeof value === "string" ? value : undefined;
}

export function readType(object: TdObject | undefined): string | undefined {
  return readText(object, "@type");
}

/** The trimmed text; a blank one counts as absent. */
export function cleanString(text: string | undefined): string | undefined {
  return text?.trim() || undefined;
}

/** Nothing may nest deeper than this in what is parsed: TDLib doesn't, and the call stack has an end. */
export const maxDepth = 100;
