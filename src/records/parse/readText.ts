import { wholeCharacters } from "../../base/wholeCharacters.ts";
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

/** They turn the text after them around, so that "fdp.exe" reads as "exe.pdf"; no name needs them. */
const directions = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** Blanks, and letters that nobody sees. */
const invisible = /^[\s\p{Cc}\p{Cf}\p{M}\u115f\u1160\u2800\u3164\uffa0]*$/u;

/** Many of them push the end of a name out of sight, or let it go on like a sentence of the program's own. */
const blanks = /[\s\p{Cc}\u115f\u1160\u2800\u3164\uffa0]+/gu;
const withoutWidth = /\u00ad|\u034f|\u200b|[\u2060-\u2064]|\ufeff/g;

/** No language piles up as many of these; they cover the lines above and below. */
const piledMarks = /(\p{Script=Inherited}{3})\p{Script=Inherited}+/gu;

/**
 * The name of a file, a person or a chat as it may be shown: it can't disguise itself or what stands beside it. Empty
 * when there would be nothing to see.
 */
export function plainName(name: string): string {
  if (invisible.test(name)) return "";
  const plain = name
    .replace(directions, "")
    .replace(withoutWidth, "")
    .replace(blanks, " ")
    .replace(piledMarks, "$1")
    .trim();
  return withoutMiddle(plain);
}

/** Letters at the beginning of a very long name, and at its end, which tells what kind of file it is. */
const longestName = { start: 200, end: 56 };

function withoutMiddle(name: string): string {
  const { start, end } = longestName;
  if (name.length <= start + end) return name;
  return `${wholeCharacters(name.slice(0, start))}…${wholeCharacters(name.slice(-end))}`;
}

export function readName<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): string | undefined {
  const name = readText(object, key);
  return name && plainName(name);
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
