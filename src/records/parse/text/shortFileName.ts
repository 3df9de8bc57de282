import { rightToLeft } from "../../../base/rightToLeft.ts";

/** They pass for the dot before a file's ending. */
const falseDots = /[\u2024\ufe52\uff0e\u3002\uff61\u00b7\u06d4\u0701\u0702\ua4f8](?=[a-z\d]{1,8}$)/i;
const endingWidth = 16;

/**
 * A file's name with its ending, which says what happens when it is opened: a long name is cut in the middle, and no
 * letters move the ending elsewhere. The width is that of as many Latin letters.
 */
export function shortFileName(name: string, longest = 60): string {
  const whole = Array.from(name.replace(falseDots, "_"));
  const dot = whole.lastIndexOf(".");
  const ending = dot > 0 && whole.length - dot <= endingWidth ? whole.length - dot : 0;
  const stem = whole.slice(0, whole.length - ending);
  let room = longest - ending;
  if (widthOf(stem) > room) {
    // The last letters tell "Report 1" from "Report 2".
    const tail = stem.splice(-4);
    room -= widthOf(tail) + 1;
    while (stem.length > 0 && widthOf(stem) > room) stem.pop();
    stem.push("…", ...tail);
  }
  const shown = stem.join("");
  return (
    (rightToLeft.test(shown) ? `\u200e\u2068${shown}\u2069` : shown) +
    whole.slice(whole.length - ending).join("")
  );
}

/** Letters of most other languages, and emoji, are about twice as wide. */
const widthOf = (letters: readonly string[]) =>
  letters.reduce((sum, letter) => sum + (letter < "\u0590" || /\p{M}/u.test(letter) ? 1 : 2), 0);
