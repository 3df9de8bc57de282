import { rightToLeft } from "../base/rightToLeft.ts";

export type StringParams = Readonly<Record<string, string | number>>;

/** Puts the values in place of "{name}"; what nobody names stays, also in the values. */
export const fillIn = (text: string, params: StringParams): string =>
  fillPlaces(text, /\{(\w+)\}/g, (_, name) => (Object.hasOwn(params, name) ? params[name] : undefined));

/** They would turn the rest of the sentence around, too. */
const overrides = /[\u202a-\u202e]/g;

/** Puts values where the pattern finds a place for one; where there is none, the text stays as it is. */
export function fillPlaces(
  text: string,
  places: RegExp,
  valueAt: (place: string, ...groups: string[]) => string | number | undefined,
): string {
  const isTurned = rightToLeft.test(text);
  let hasOther = false;
  const filled = text.replace(places, (place, ...groups) => {
    const value = valueAt(place, ...groups);
    if (value === undefined) return place;
    const words = String(value).replace(overrides, "");
    if (!(isTurned ? /\p{L}/u : rightToLeft).test(words)) return words;
    hasOther = true;
    // A name in Hebrew or Arabic would turn the words and numbers beside it around, as others do in a text of these.
    return words.includes("\u2068") ? words : `\u2068${words}\u2069`;
  });
  return hasOther && !isTurned && /\p{L}/u.test(text.replace(places, "")) ? fromLeft(filled) : filled;
}

/**
 * Views and desktops take the direction of a text from its first letter. So a name at its beginning gets a mark before it,
 * which says that the sentence runs from left to right.
 */
const fromLeft = (sentence: string) =>
  rightToLeft.test(/\p{L}/u.exec(sentence)?.[0] ?? "")
    ? sentence.replace("\u2068", "\u200e\u2068")
    : sentence;
