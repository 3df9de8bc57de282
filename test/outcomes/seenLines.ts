import type { Locator } from "playwright-core";

/** The words of a message by where they stand on the screen, line by line. Between the cells of a table are tabs. */
export function seenLines(message: Locator): Promise<string[]> {
  return message.evaluate((root) => {
    const words: { text: string; cell: Element | null; x: number; end: number; y: number; height: number }[] =
      [];
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode() as Text | null; node; node = walker.nextNode() as Text | null) {
      const element = node.parentElement!;
      if (element.closest("button, [data-corner], .katex")) continue;
      for (const { 0: text, index } of node.data.matchAll(/\S+/g)) {
        const range = document.createRange();
        range.setStart(node, index);
        range.setEnd(node, index + text.length);
        const { x, right: end, y, height } = range.getBoundingClientRect();
        words.push({ text, cell: element.closest("td, th"), x, end, y: y + height / 2, height });
      }
    }
    words.sort((a, b) => a.y - b.y);
    const lines: (typeof words)[] = [];
    for (const word of words) {
      const line = lines.at(-1);
      if (line && word.y - line[0]!.y < word.height / 2) line.push(word);
      else lines.push([word]);
    }
    return lines.map((line) =>
      line
        .sort((a, b) => a.x - b.x)
        .map(({ text, cell, x }, index) => {
          const before = line[index - 1];
          if (!before || (before.cell === cell && x - before.end < 1)) return text;
          return (before.cell === cell ? " " : "\t") + text;
        })
        .join(""),
    );
  });
}
