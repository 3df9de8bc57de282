import { wholeCharacters } from "./wholeCharacters.ts";

/** Letters. No such view has room for more. */
const longestLine = 500;

/** A text for views that have room for one line, or for few: its line breaks and tabs become spaces, and a long one ends early. */
export function oneLine(text = "", longest = longestLine): string {
  const line = text
    .split(/[\r\n\t]+/)
    .map((part) => part.trim())
    .filter((part) => part !== "")
    .join(" ");
  return line.length > longest ? `${wholeCharacters(line.slice(0, longest))}…` : line;
}
