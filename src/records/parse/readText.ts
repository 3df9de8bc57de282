import type { Maybe, NameIn } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

/**
 * A text field, or undefined for any other value. `TdJson.str` fails on a value of the wrong kind; a parser
 * must not, or one odd message would take its whole page along.
 */
export function readText<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): string | undefined {
  const value = object?.[key];
  return typeof value === "string" ? value : undefined;
}

/** The name of the object's class. */
export function readType<N extends string>(object: Maybe<{ readonly "@type": N }>): N | undefined {
  const type = object?.["@type"];
  return typeof type === "string" ? type : undefined;
}

/** The trimmed text; a blank one counts as absent. */
export function cleanString(text: string | undefined): string | undefined {
  return text?.trim() || undefined;
}

/** Nothing may nest deeper than this in what is parsed: TDLib doesn't, and the call stack has an end. */
export const maxDepth = 100;
