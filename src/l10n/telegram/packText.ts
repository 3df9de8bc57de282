import { fillPlaces, type StringParams } from "../fillIn.ts";

/** Markers of the packs, such as "%1$s" and "un1", and of the program's own texts. */
const markers = /\{(\w+)\}|%(\w+)%|%(\d+)\$[sd@]|%[sd@]|\bun\d\b/g;
const unfilled = /%\d+\$[sd@]|%[sd@]|\{(?:value\d+|user|name)\}|\bun\d\b/;

/** A pack's text with the values in place of its markers; null when one is left over. */
export function fillPackText(text: string, params: StringParams): string | null {
  let isWhole = true;
  const filled = fillPlaces(text, markers, (marker, braced, named, position) => {
    const name = braced ?? named ?? `value${position}`;
    if (Object.hasOwn(params, name)) return params[name];
    if (/^(?:\{user\}|\{name\}|%@)$/.test(marker) && params.value1 !== undefined) return params.value1;
    isWhole &&= !unfilled.test(marker);
    return undefined;
  });
  return isWhole ? filled : null;
}

/**
 * Previews of messages stand in brackets, and the program tells them from captions by that; the
 * packs write them without.
 */
export function bracketedLike(builtIn: string, text: string): string {
  const isBracketed = (value: string) => value.startsWith("[") && value.endsWith("]");
  return isBracketed(builtIn) && !isBracketed(text) ? `[${text}]` : text;
}
