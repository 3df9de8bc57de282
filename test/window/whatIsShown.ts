/** What the program's user has before them: all that must be as it was after the lock. */
export interface Shown {
  /** Each piece of text with its place in the window. */
  readonly texts: readonly string[];
  /** What has the keyboard, and what is selected there or elsewhere. */
  readonly focused: string;
  readonly selected: string;
  /** Where the next key goes, if that is a text. */
  readonly field: { readonly text: string; readonly start: number; readonly end: number } | null;
  readonly plays: readonly string[];
}

/** Runs in the page, and can use nothing around it. */
export function whatIsShown(): Shown {
  const focused = document.activeElement!;
  const texts: string[] = [];
  const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  while (nodes.nextNode()) {
    range.selectNodeContents(nodes.currentNode);
    const { x, y, width, height } = range.getBoundingClientRect();
    // Times, and how far a film is, go on.
    const text = nodes.currentNode.textContent!.replace(/\d+:\d\d|[\d.]+ \w?B/g, "…");
    const isSeen = width > 1 && height > 1 && y + height > 0 && y < innerHeight && x < innerWidth;
    if (text.trim() && isSeen) texts.push(`${text} at ${Math.round(x)}, ${Math.round(y)}`);
  }
  const selection = getSelection()!;
  const fieldOf = (element: Element): Shown["field"] => {
    if (element.matches("input[type=text], input[type=search], textarea")) {
      const { value, selectionStart, selectionEnd } = element as HTMLInputElement;
      return { text: value, start: selectionStart!, end: selectionEnd! };
    }
    if (!element.matches("[contenteditable=true]") || selection.rangeCount === 0) return null;
    const { startContainer, startOffset } = selection.getRangeAt(0);
    if (!element.contains(startContainer)) return null;
    range.selectNodeContents(element);
    range.setEnd(startContainer, startOffset);
    const start = range.toString().length;
    return { text: element.textContent!, start, end: start + String(selection).length };
  };
  const nameOf = (element: Element) =>
    `${element.localName} ${element.getAttribute("aria-label") ?? element.getAttribute("class")}`;
  return {
    texts,
    focused: nameOf(focused),
    selected: String(selection),
    field: fieldOf(focused),
    plays: [...document.querySelectorAll<HTMLMediaElement>("video, audio")].map(
      (element) => `${nameOf(element)} ${element.paused ? "rests" : "plays"}`,
    ),
  };
}
