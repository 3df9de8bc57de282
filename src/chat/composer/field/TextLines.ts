import type { EntityType } from "../text/ComposerEntity.ts";
import type { TextPiece } from "./placeFormats.ts";

interface LinePiece extends TextPiece {
  /** The bullet or number of a list's item. */
  readonly isMark: boolean;
}

/** Lays out the text of elements in lines, as a browser does on the screen. */
export class TextLines {
  readonly pieces: LinePiece[] = [];
  /** Line breaks before whatever comes next. */
  private breaks = 0;
  private isLineEmpty = true;
  private endsInBlank = true;

  get text(): string {
    return this.pieces.map(({ text }) => text).join("");
  }

  /** The words of an element. Blanks count only where the page keeps them. */
  add(data: string, formats: readonly EntityType[], keepsBlanks: boolean): void {
    let text = keepsBlanks ? data : data.replace(/[ \t\r\n\f]+/g, " ");
    if (!keepsBlanks && (this.isLineEmpty || this.endsInBlank)) text = text.replace(/^ /, "");
    const words = text.replace(/\n+$/, "");
    if (words !== "") this.push(words, formats);
    // The last line break of a block begins no line.
    for (let index = words.length; index < text.length; index += 1) this.breakLine();
  }

  /** A mark, beside which the next words stand. */
  addMark(mark: string): void {
    this.push(mark, [], true);
    this.isLineEmpty = true;
  }

  breakLine(): void {
    this.breaks += 1;
    this.isLineEmpty = true;
  }

  /** Where a block begins or ends, with so many line breaks around it. */
  endLine(breaks = 1): void {
    if (!this.isLineEmpty || this.breaks > 0) this.breaks = Math.max(this.breaks, breaks);
    this.isLineEmpty = true;
  }

  /** The next cell of a row in a table. */
  beginCell(): void {
    this.breaks = 0;
    this.push("\t");
    this.isLineEmpty = true;
  }

  private push(text: string, formats: readonly EntityType[] = [], isMark = false): void {
    const breaks = this.pieces.length > 0 ? "\n".repeat(this.breaks) : "";
    this.pieces.push({ text: breaks + text, formats, isMark });
    this.breaks = 0;
    this.isLineEmpty = false;
    this.endsInBlank = /\s$/.test(text);
  }
}
