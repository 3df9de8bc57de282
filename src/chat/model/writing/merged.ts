import type { ComposedText } from "../records/TextEntityInput.ts";
import { joined, trimmed, without } from "../sending/composedText.ts";

/**
 * What two devices wrote without seeing each other's: all lines of theirs, then those that only we have. Either may go on
 * with a line meanwhile, and hear of it again and again: so the longer one stands for both. `earlier` is what both may have
 * begun with.
 */
export function merged(theirs: ComposedText, own: ComposedText, earlier: readonly string[]): ComposedText {
  if (own.text.includes(theirs.text)) return own;
  if (theirs.text.includes(own.text)) return theirs;
  const ours = linesOf(own).filter(({ text }) => text.trim() !== "" && !theirs.text.includes(text));
  const lines = linesOf(theirs).map((line) => {
    const longer = ours.findIndex(({ text }) => line.text.trim() !== "" && text.includes(line.text));
    return longer < 0 ? line : ours.splice(longer, 1)[0]!;
  });
  const beginnings = earlier.flatMap((text) => text.split("\n"));
  const added = ours.map((line) => {
    const isShared = (text: string) => [line, ...lines].filter((one) => one.text.startsWith(text)).length > 1;
    const shared = beginnings.filter((text) => line.text.startsWith(text) && isShared(text));
    return trimmed(without(line, 0, Math.max(0, ...shared.map((text) => text.length))));
  });
  return [...lines, ...added].reduce(joined);
}

function linesOf(text: ComposedText): ComposedText[] {
  let start = 0;
  return text.text.split("\n").map((line) => {
    const end = start + line.length;
    const part = without(without(text, end, text.text.length), 0, start);
    start = end + 1;
    return part;
  });
}
