import type { EntityType } from "../text/ComposerEntity.ts";
import { findPieces } from "./findPieces.ts";
import { formatsOf } from "./formatsOf.ts";
import { TextLines } from "./TextLines.ts";

const unseen = "style, script, title, template, noscript, [hidden]";
const blocks =
  "p, h1, h2, h3, h4, h5, h6, div, ul, ol, li, dl, dt, dd, pre, blockquote, table, tr, section, article, header, footer, figure, hr";
const withSpaceAround =
  ":is(p, h1, h2, h3, h4, h5, h6, ul, ol, pre, blockquote, table):not(li *, td *, th *)";

/** The text of a copied piece of a page, which isn't shown anywhere. */
export class HtmlText {
  readonly lines = new TextLines();
  /** The lists around, each with the number of its next item. */
  private readonly lists: { readonly element: HTMLElement; next: number }[] = [];

  constructor(html: string) {
    this.read(new DOMParser().parseFromString(html, "text/html").body, [], false);
  }

  /** Browsers leave the marks of lists out of the plain text. */
  withMarks(plain: string): string {
    const { pieces } = this.lines;
    if (!pieces.some(({ isMark }) => isMark)) return plain;
    const places = findPieces(
      plain,
      pieces.map(({ text }) => text),
    );
    let result = "";
    let copied = 0;
    pieces.forEach(({ isMark, text }, index) => {
      const next = places[index + 1]?.[0];
      if (!isMark || places[index]!.length > 0 || next === undefined) return;
      const lineStart = plain.lastIndexOf("\n", next - 1) + 1;
      if (lineStart < copied || plain.slice(lineStart, next).trim() !== "") return;
      result += plain.slice(copied, next) + text.replace(/^\n+/, "");
      copied = next;
    });
    return result + plain.slice(copied);
  }

  private read(node: Node, formats: readonly EntityType[], keepsBlanks: boolean): void {
    const { lines, lists } = this;
    if (node instanceof Text) lines.add(node.data, formats, keepsBlanks);
    if (!(node instanceof HTMLElement) || node.matches(unseen) || isHidden(node)) return;
    if (node instanceof HTMLBRElement) lines.breakLine();
    // Pages have pictures for emoji. Other words say what would be seen.
    if (node instanceof HTMLImageElement) lines.add(node.alt, formats, keepsBlanks);
    const isBlock = node.matches(blocks);
    const breaks = node.matches(withSpaceAround) ? 2 : 1;
    if (isBlock) lines.endLine(breaks);
    if (node instanceof HTMLLIElement) this.markItem(node);
    if (node instanceof HTMLTableCellElement && node.previousElementSibling) lines.beginCell();
    const isList = node.matches("ul, ol");
    if (isList) lists.push({ element: node, next: node instanceof HTMLOListElement ? node.start : 1 });
    const own = formatsOf(node, formats);
    const isPre = keepsBlanks || node.matches("pre") || /^(pre|break-spaces)/.test(node.style.whiteSpace);
    for (const child of node.childNodes) this.read(child, own, isPre);
    if (isList) lists.pop();
    if (isBlock) lines.endLine(breaks);
  }

  private markItem(item: HTMLLIElement): void {
    const list = this.lists.at(-1);
    if (!list || [list.element, item].some(({ style }) => style.listStyleType === "none")) return;
    const mark = list.element instanceof HTMLOListElement ? `${list.next++}. ` : "• ";
    this.lines.addMark("    ".repeat(this.lists.length - 1) + mark);
  }
}

/** As what mails say to programs only, and the pictures by which they tell that they were read. */
function isHidden(element: HTMLElement): boolean {
  const { display, visibility, opacity, fontSize } = element.style;
  const isCounter = element instanceof HTMLImageElement && element.width === 1;
  // Mails have frames without a size, and in them what is to be read.
  const hasNoSize = Number.parseFloat(fontSize) === 0 && !element.querySelector("[style*=font-size]");
  return display === "none" || visibility === "hidden" || opacity === "0" || hasNoSize || isCounter;
}
