/**
 * Runs in the page, with everybody's names in Hebrew and each of them ending in "!": names that run the wrong way or stand
 * away from their pictures, words of the program that they have turned around, and fields that don't run as one writes.
 */
export function findTurned(): string[] {
  const found = new Set<string>();
  const hebrew = /[\u0590-\u05ff]/;
  const range = document.createRange();
  const boxOf = (node: Text, start: number, end: number) => {
    range.setStart(node, start);
    range.setEnd(node, end);
    return range.getBoundingClientRect();
  };

  /** Of each paragraph, from which the browser makes lines. */
  const paragraphs = new Map<Element, Text[]>();
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    let around = node.parentElement!;
    if (!node.data.trim() || !around.checkVisibility() || around.closest("svg, script, style")) continue;
    while (getComputedStyle(around).display === "inline") around = around.parentElement!;
    paragraphs.set(around, [...(paragraphs.get(around) ?? []), node]);
  }

  for (const [paragraph, nodes] of paragraphs) {
    const whole = nodes.map(({ data }) => data).join("");
    if (!hebrew.test(whole)) continue;
    const see = (what: string) => found.add(`${what}: ${whole.replace(/\s+/g, " ").slice(0, 80)}`);
    const { direction, unicodeBidi, whiteSpaceCollapse, textWrapMode } = getComputedStyle(paragraph);
    const isTurned =
      unicodeBidi === "plaintext" ? hebrew.test(/\p{L}/u.exec(whole)![0]) : direction === "rtl";

    /** Words between two such signs, or in an element with a direction of its own, are somebody's and stand together. */
    let isolate = 0;
    let last: { word: string; box: DOMRect; owner: unknown } | undefined;
    for (const node of nodes) {
      const own = node.parentElement!.closest("[dir], bdi");
      for (const { 0: word, index } of node.data.matchAll(/[\u2068\u2069]|[^\s\u2068\u2069]+/g)) {
        if (/[\u2068\u2069]/.test(word)) {
          isolate += 1;
          continue;
        }
        const box = boxOf(node, index, index + word.length);
        const mark = word.search(/[\u0590-\u05ff]!$/);
        if (mark >= 0) {
          const [letter, end] = [0, 1].map((at) => boxOf(node, index + mark + at, index + mark + at + 1));
          if (end!.left > letter!.left) see("runs the wrong way");
        }
        const owner =
          isolate % 2 === 1 ? isolate : own && paragraph.contains(own) && own !== paragraph ? own : 0;
        const hasProgram = [word, last?.word ?? ""].some((one) => /^[A-Za-z]{2,}[.,:…]?$/.test(one));
        if (
          last &&
          (!isTurned || hasProgram) &&
          (owner === 0 || owner !== last.owner) &&
          hebrew.test(last.word) !== hebrew.test(word) &&
          Math.abs(last.box.top - box.top) < box.height / 2 &&
          box.left < last.box.left
        )
          see("turned around");
        last = { word, box, owner };
      }
    }

    // Texts to read keep their line breaks and begin at their own side, as what previews of pages say above them.
    const parent = paragraph.parentElement!;
    const isLabel = whiteSpaceCollapse === "collapse" && textWrapMode === "nowrap";
    if (
      isLabel &&
      direction === "rtl" &&
      !paragraph.closest("[role=link]") &&
      /start|left/.test(getComputedStyle(parent).textAlign)
    ) {
      range.selectNodeContents(paragraph);
      const line = range.getBoundingClientRect();
      if (line.left - paragraph.getBoundingClientRect().left > 20) see("away from its place");
    }
  }

  for (const field of document.querySelectorAll<HTMLInputElement>(
    "textarea, input[type=text], input[type=search], input:not([type])",
  ))
    if (field.dir !== "auto" && field.checkVisibility())
      found.add(`field without a direction: ${field.placeholder || field.ariaLabel}`);
  return [...found];
}
