import type { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";
import { longestFormula } from "../richText/pieces/longestFormula.ts";

/** What a letter costs, in tenths of a millisecond. A font has to be found for each new one. */
const letter = { latin: 0.025, other: 0.1, new: 0.5, line: 0.2, maybeLink: 0.3 };

/** What formatting costs beyond that of plain letters. */
const formatting: Readonly<Record<string, number | undefined>> = {
  textEntityTypeBlockQuote: 3,
  textEntityTypeExpandableBlockQuote: 5,
  textEntityTypePre: 30,
  textEntityTypePreCode: 30,
  textEntityTypeMathematicalExpression: 15,
  pageBlockMathematicalExpression: 15,
  pageBlockPhoto: 20,
};
const otherFormatting = 2;

/** What each row and each further cell of a table costs beside its words. */
const table = { row: 4.5, cell: 1.5 };

/** What each letter of a formula costs. */
const formulaLetter = 0.5;

/** A tenth of a second on a usual machine; all that people write by hand stays far below it. */
const atOnce = 1000;

/** So many at the beginning of a text are always there: half a word says nothing. */
const wholeLetters = 100;

/** What may still be drawn at once. It is spent from top to bottom, and what comes after that is left out. */
export class Allowance {
  /** Something was left out. */
  isSpent = false;
  private readonly knownLetters = new Set<number>();

  private left: number;

  /** How often somebody has asked for more, and once for the beginning. */
  constructor(steps = 1) {
    this.left = steps * atOnce;
  }

  /** The first elements of a list, each as far as it can be drawn. */
  list<T>(items: readonly T[], cost: number, draw: (item: T) => T = (item) => item): readonly T[] {
    const drawn: T[] = [];
    for (const item of items) {
      if (!this.spend(cost)) return drawn;
      drawn.push(draw(item));
    }
    return drawn;
  }

  /** A text up to where there is no more to spend. */
  text<T extends FormattedText>(whole: T): T {
    const end = this.endOf(whole);
    if (end === whole.text.length) return whole;
    const text = `${whole.text.slice(0, end)}…`;
    const entities = whole.entities.filter(({ offset }) => offset < end);
    return { ...whole, text, entities: entities.map((entity) => endingWith(text, entity)) };
  }

  plainText(text: string): string {
    return this.text({ text, entities: [] }).text;
  }

  /** The last thing may cost more than there is. */
  private spend(cost: number): boolean {
    if (this.left <= 0) {
      this.isSpent = true;
      return false;
    }
    this.left -= cost;
    return true;
  }

  private endOf({ text, entities }: FormattedText): number {
    const marks = entities.toSorted((a, b) => a.offset - b.offset);
    let next = 0;
    let tableEnd = 0;
    /** Half a formula would be another one: each is drawn as a whole, or as its source. */
    let formulaEnd = 0;
    for (let at = 0; at < text.length; at++) {
      if (this.left < 0 && at >= Math.max(wholeLetters, formulaEnd)) {
        this.isSpent = true;
        return wordEnd(text, at, formulaEnd);
      }
      const code = text.charCodeAt(at);
      let cost = this.costOf(code);
      if (at < tableEnd) cost += code === 9 ? table.cell : code === 10 ? table.row : 0;
      for (; next < marks.length && marks[next]!.offset <= at; next++) {
        const { type, offset, length } = marks[next]!;
        cost += formatting[type] ?? otherFormatting;
        if (type === "pageBlockTable") tableEnd = offset + length;
        if (type.endsWith("MathematicalExpression"))
          formulaEnd = Math.max(formulaEnd, offset + Math.min(length, longestFormula));
      }
      if (at < formulaEnd) cost = Math.max(cost, formulaLetter);
      this.left -= cost;
    }
    return text.length;
  }

  private costOf(code: number): number {
    if (code >= 0x300) {
      if (this.knownLetters.has(code)) return letter.other;
      this.knownLetters.add(code);
      return letter.new;
    }
    if (code === 10) return letter.line;
    return maybeLinks.has(code) ? letter.maybeLink : letter.latin;
  }
}

const maybeLinks = new Set([..."./@:"].map((sign) => sign.charCodeAt(0)));

/** What is cut stays what it is: a spoiler is covered to the end, and a table has the cells that are begun. */
function endingWith(text: string, entity: MessageTextEntity): MessageTextEntity {
  const length = text.length - entity.offset;
  if (entity.length < length) return entity;
  const rows = entity.rows?.map((row) => row.filter(({ start }) => start < length));
  return { ...entity, length, ...(rows && { rows: rows.filter((row) => row.length > 0) }) };
}

/** The end of the last word before, unless that is far away or before `earliest`. */
function wordEnd(text: string, at: number, earliest: number): number {
  const start = Math.max(earliest, at - 50);
  const blank = text.slice(start, at).search(/\s\S*$/);
  if (blank >= 0) return start + blank;
  // Not within one of the letters that are two.
  return /[\ud800-\udbff]/.test(text[at - 1] ?? "") ? at - 1 : at;
}
