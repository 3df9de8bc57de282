const words = new Intl.Segmenter(undefined, { granularity: "word" });
const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** Breaks a text into lines of at most this width: between words, and inside of a word that is wider. */
export function wrapText(text: string, width: number, measure: (line: string) => number): string[] {
  return text.split("\n").flatMap((paragraph) => {
    const lines = [""];
    const add = (part: string): boolean => {
      const line = lines.at(-1)! + part;
      if (measure(line.trimEnd()) > width) return false;
      lines[lines.length - 1] = line;
      return true;
    };
    for (const { segment: word } of words.segment(paragraph)) {
      if (add(word)) continue;
      if (measure(word) <= width) {
        lines.push(word);
        continue;
      }
      if (lines.at(-1)!.trim() !== "") lines.push("");
      for (const { segment: character } of characters.segment(word))
        if (!add(character)) lines.push(character);
    }
    return lines.map((line) => line.trim());
  });
}
