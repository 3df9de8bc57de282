import type { StringParams } from "../fillIn.ts";

/** Markers of the packs, such as "%1$s" and "un1", and of the program's own texts. */
const unfilled = /%\d+\$[sd@]|%[sd@]|\{(?:value\d+|user|name)\}|\bun\d\b/;

/** A pack's text with the values in place of its markers; null when one is left over. */
export function fillPackText(text: string, params: StringParams): string | null {
  let filled = text;
  const put = (marker: string, value: string | number) => {
    filled = filled.replaceAll(marker, () => String(value));
  };
  for (const [name, value] of Object.entries(params)) {
    put(`{${name}}`, value);
    put(`%${name}%`, value);
    const position = /^value(\d+)$/.exec(name)?.[1];
    if (position) for (const kind of ["s", "d", "@"]) put(`%${position}$${kind}`, value);
  }
  if (params.value1 !== undefined) {
    for (const marker of ["{user}", "{name}", "%@"]) put(marker, params.value1);
  }
  return unfilled.test(filled) ? null : filled;
}

/**
 * Previews of messages stand in brackets, and the program tells them from captions by that; the
 * packs write them without.
 */
export function bracketedLike(builtIn: string, text: string): string {
  const isBracketed = (value: string) => value.startsWith("[") && value.endsWith("]");
  return isBracketed(builtIn) && !isBracketed(text) ? `[${text}]` : text;
}
