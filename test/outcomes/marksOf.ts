/*
 * Walks through the text nodes of a message in the page and derives the marks of each from its
 * computed style and its ancestors, so tests can compare what a reader sees.
 */
import type { Locator } from "playwright-core";

/** How the words of a message look, whatever the page calls that: "bold italic: both". Plain ones are left out. */
export function marksOf(message: Locator): Promise<string[]> {
  return message.evaluate((root) => {
    const looksOf = (element: Element): string[] => {
      const style = getComputedStyle(element);
      const lines = [];
      // Decoration lines aren't inherited as a computed value, although an ancestor's line is
      // drawn through its descendants. So they are gathered up to the message itself.
      for (let at: Element | null = element; at && at !== root; at = at.parentElement)
        lines.push(getComputedStyle(at).textDecorationLine);
      return [
        Number(style.fontWeight) >= 600 && "bold",
        style.fontStyle === "italic" && "italic",
        /mono/i.test(style.fontFamily) && "code",
        lines.some((line) => line.includes("line-through")) && "struck",
        element.closest("[role=link]") ? "link" : lines.some((line) => line.includes("underline")) && "under",
        element.closest("blockquote") && "quote",
        style.webkitTextFillColor === "rgba(0, 0, 0, 0)" && "covered",
      ].filter((look) => typeof look === "string");
    };
    const marks: string[] = [];
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const element = node.parentElement!;
      // Leaves out text that belongs to controls or formulas.
      if (element.closest("button, [data-corner], .katex")) continue;
      const looks = looksOf(element);
      if (looks.length > 0) marks.push(`${looks.join(" ")}: ${node.textContent}`);
    }
    return marks;
  });
}
