const spaceless =
  /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Myanmar}\u3000-\u303f\uff00-\uffef]/u;
/** Never at the beginning of a line, and never at its end. */
const closing = /^[\p{Pe}\p{Pf}\p{Po}ー々…]/u;
const opening = /[\p{Ps}\p{Pi}]$/u;

const words = new Intl.Segmenter(undefined, { granularity: "word" });
const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** The lines of a text, none wider than allowed: a canvas doesn't break lines by itself. */
export function wrapText(text: string, width: number, widthOf: (text: string) => number): string[] {
  if (text.trim() === "") return [];
  return text.split("\n").flatMap((paragraph) => wrapParagraph(paragraph.trim(), width, widthOf));
}

function wrapParagraph(text: string, width: number, widthOf: (text: string) => number): string[] {
  const lines: string[] = [];
  let line = "";
  for (const unit of unbreakable(text)) {
    if (widthOf((line + unit).trimEnd()) <= width) {
      line += unit;
      continue;
    }
    if (line) lines.push(line.trimEnd());
    line = "";
    // A long word, such as an address, breaks anywhere.
    for (const { segment } of characters.segment(unit)) {
      if (line && widthOf((line + segment).trimEnd()) > width) {
        lines.push(line);
        line = "";
      }
      line += segment;
    }
  }
  if (line || lines.length === 0) lines.push(line.trimEnd());
  return lines;
}

function unbreakable(text: string): string[] {
  const units: string[] = [];
  for (const { segment } of words.segment(text)) {
    const last = units.at(-1);
    if (last === undefined || mayBreak(last, segment)) units.push(segment);
    else units[units.length - 1] = last + segment;
  }
  return units;
}

function mayBreak(before: string, after: string): boolean {
  if (/^\s/.test(after)) return false;
  if (/\s$/.test(before)) return true;
  const isBetweenWords = spaceless.test(Array.from(before).at(-1) ?? "") || spaceless.test(after[0] ?? "");
  return isBetweenWords && !closing.test(after) && !opening.test(before);
}
