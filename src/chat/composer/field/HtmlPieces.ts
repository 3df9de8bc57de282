import { seenText } from "../../../base/seenText.ts";
import type { EntityType } from "../text/ComposerEntity.ts";
import { findPieces } from "./findPieces.ts";
import { formatsOf } from "./formatsOf.ts";
import type { TextPiece } from "./placeFormats.ts";

interface HtmlPiece extends TextPiece {
  /** The bullet or number of a list's item. */
  readonly isMark: boolean;
}

const unseen = "style, script, title, template, noscript, [hidden]";
const blocks =
  "p, h1, h2, h3, h4, h5, h6, div, ul, ol, li, dl, dt, dd, pre, blockquote, table, tr, section, article, header, footer, figure, hr";
const withSpaceAround =
  ":is(p, h1, h2, h3, h4, h5, h6, ul, ol, pre, blockquote, table):not(li *, td *, th *)";

/** The text of a copied piece of a page, laid out in lines as the browser would. */
export class HtmlPieces {
  readonly pieces: HtmlPiece[] = [];
  /** Line breaks before whatever comes next. */
  private breaks = 0;
  private isLineEmpty = true;
  private endsInBlank = true;
  /** Those around, each with the number of its next item. */
  private readonly lists: { readonly element: HTMLElement; next: number }[] = [];

  constructor(html: string) {
    this.read(new DOMParser().parseFromString(html, "text/html").body, [], false);
  }

  get text(): string {
    return this.pieces.map(({ text }) => text).join("");
  }

  /** Browsers leave the marks of lists out of the plain text. */
  withMarks(plain: string): string {
    const { pieces } = this;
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
      const before = plain.slice(copied, next);
      if (!/(^|\n)[^\S\n]*$/.test(copied === 0 ? before : `x${before}`)) return;
      result += before + text.replace(/^\n+/, "");
      copied = next;
    });
    return result + plain.slice(copied);
  }

  private read(node: Node, formats: readonly EntityType[], keepsBlanks: boolean): void {
    if (node instanceof Text) this.add(node.data, formats, keepsBlanks);
    if (!(node instanceof HTMLElement) || node.matches(unseen) || isHidden(node)) return;
    if (node instanceof HTMLBRElement) {
      this.breaks += 1;
      this.isLineEmpty = true;
      return;
    }
    // Pages have pictures for emoji. Other words say what would be seen.
    if (node instanceof HTMLImageElement) this.add(node.alt, formats, keepsBlanks);
    const isBlock = node.matches(blocks);
    const space = node.matches(withSpaceAround) ? 2 : 1;
    if (isBlock) this.endLine(space);
    if (node instanceof HTMLLIElement) this.beginItem(node);
    if (node instanceof HTMLTableCellElement && node.previousElementSibling) this.beginCell();
    const isList = node.matches("ul, ol");
    if (isList) this.lists.push({ element: node, next: node instanceof HTMLOListElement ? node.start : 1 });
    const own = formatsOf(node, formats);
    const isPre = keepsBlanks || node.matches("pre") || /^(pre|break-spaces)/.test(node.style.whiteSpace);
    for (const child of node.childNodes) this.read(child, own, isPre);
    if (isList) this.lists.pop();
    if (isBlock) this.endLine(space);
  }

  private add(data: string, formats: readonly EntityType[], keepsBlanks: boolean): void {
    let text = keepsBlanks ? data : data.replace(/[ \t\r\n\f]+/g, " ");
    if (!keepsBlanks && (this.isLineEmpty || this.endsInBlank)) text = text.replace(/^ /, "");
    text = seenText(text);
    if (text === "") return;
    this.push(text, formats);
  }

  private push(text: string, formats: readonly EntityType[] = [], isMark = false): void {
    const breaks = this.pieces.length > 0 ? "\n".repeat(this.breaks) : "";
    this.pieces.push({ text: breaks + text, formats, isMark });
    this.breaks = 0;
    this.isLineEmpty = false;
    this.endsInBlank = /\s$/.test(text);
  }

  private endLine(space: number): void {
    if (!this.isLineEmpty || this.breaks > 0) this.breaks = Math.max(this.breaks, space);
    this.isLineEmpty = true;
  }

  private beginItem({ style }: HTMLLIElement): void {
    const list = this.lists.at(-1);
    if (!list || [list.element, { style }].some((each) => each.style.listStyleType === "none")) return;
    const mark = list.element instanceof HTMLOListElement ? `${list.next++}. ` : "• ";
    this.push("    ".repeat(this.lists.length - 1) + mark, [], true);
    // What follows stands beside it.
    this.isLineEmpty = true;
  }

  private beginCell(): void {
    this.breaks = 0;
    this.push("    ");
    this.isLineEmpty = true;
  }
}

/** As what mails say to programs only, and the pictures by which they tell that they were read. */
function isHidden(element: HTMLElement): boolean {
  const { display, visibility, opacity, fontSize } = element.style;
  const isCounter = element instanceof HTMLImageElement && element.width === 1;
  return display === "none" || visibility === "hidden" || opacity === "0" || /^0/.test(fontSize) || isCounter;
}
