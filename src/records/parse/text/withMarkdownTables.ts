import { MessageTextEntity } from "../../MessageTextEntity.ts";
import type { FormattedText } from "./FormattedText.ts";
import { replaceParts, type TextReplacement } from "./replaceParts.ts";

interface Range {
  readonly start: number;
  readonly end: number;
}

interface Table extends Range {
  /** What stands between the bars, without the blanks around it. The first row is the header. */
  readonly rows: readonly (readonly Range[])[];
}

/** "| --- | :--: |": at least two cells of dashes. */
const separatorRow = /^\|?\s*:?-{3,}:?\s*(?:\|\s*:?-{3,}:?\s*)+\|?$/;

/** Makes pipe tables out of their lines. What was marked in a cell or around a table stays so. */
export function withMarkdownTables(source: FormattedText): FormattedText {
  if (!source.text.includes("|") || !source.text.includes("---")) return source;
  const tables = findTables(source.text).filter((table) =>
    source.entities.every((entity) => letsStand(entity, table)),
  );
  if (tables.length === 0) return source;

  const replacements: TextReplacement[] = [];
  /** How much further on everything stands than in the source. */
  let shift = 0;
  const replace = (start: number, end: number, by: string) => {
    replacements.push({ start, end, by });
    shift += by.length - (end - start);
  };
  const marks = tables.map(({ start, end, rows }) => {
    const offset = start + shift;
    let at = start;
    const cells = rows.map((row, index) =>
      row.map((cell, column) => {
        const isFirst = index === 0;
        replace(at, cell.start, column > 0 ? "\t" : isFirst ? "" : "\n");
        const from = cell.start + shift - offset;
        for (const { index: slash } of source.text.slice(cell.start, cell.end).matchAll(/\\(?=\|)/g))
          replace(cell.start + slash, cell.start + slash + 1, "");
        at = cell.end;
        return { start: from, end: at + shift - offset, isHeader: isFirst };
      }),
    );
    replace(at, end, "");
    return { type: "pageBlockTable", offset, length: end + shift - offset, rows: cells };
  });
  const { text, entities } = replaceParts(source, replacements);
  return { text, entities: [...entities, ...marks] };
}

/** Code means its bars as they are, and no quote ends within a table. */
function letsStand(entity: MessageTextEntity, { start, end }: Range): boolean {
  const { offset, length, type } = entity;
  if (offset + length <= start || offset >= end) return true;
  const isAround = offset <= start && offset + length >= end;
  if (MessageTextEntity.isBlockQuote(entity)) return isAround;
  return !MessageTextEntity.isPreBlock(entity) && !(type === "textEntityTypeCode" && isAround);
}

function findTables(text: string): Table[] {
  const lines = splitLines(text);
  const tables: Table[] = [];
  for (let index = 0; index < lines.length - 1; index++) {
    const line = lines[index]!;
    const separator = lines[index + 1]!;
    if (!isBarred(text, line) || !separatorRow.test(text.slice(separator.start, separator.end))) continue;
    const header = rowCells(text, line);
    if (!header) continue;
    const rows = [header];
    let next = index + 2;
    for (; next < lines.length; next++) {
      const row = rowCells(text, lines[next]!);
      if (!row) break;
      rows.push(row);
    }
    if (rows.length === 1) continue;
    tables.push({ start: line.start, end: lines[next - 1]!.end, rows });
    index = next - 1;
  }
  return tables;
}

/** The lines without the blanks at their ends. */
function splitLines(text: string): Range[] {
  let next = 0;
  return text.split("\n").map((line) => {
    const start = next;
    next += line.length + 1;
    return trimmed(text, { start, end: start + line.length });
  });
}

function trimmed(text: string, { start, end }: Range): Range {
  const part = text.slice(start, end);
  const from = start + part.length - part.trimStart().length;
  return { start: from, end: Math.max(from, start + part.trimEnd().length) };
}

function isBarred(text: string, { start, end }: Range): boolean {
  return end - start > 1 && text[start] === "|" && text[end - 1] === "|";
}

/** The cells of a line between bars; absent when it is no row of at least two. */
function rowCells(text: string, line: Range): Range[] | undefined {
  if (!isBarred(text, line)) return undefined;
  const cells: Range[] = [];
  const last = line.end - 1;
  let start = line.start + 1;
  for (let index = start; index < last; index++) {
    // Bars divide, except behind a backslash.
    if (text[index] === "\\") index++;
    else if (text[index] === "|") {
      cells.push(trimmed(text, { start, end: index }));
      start = index + 1;
    }
  }
  cells.push(trimmed(text, { start, end: last }));
  return cells.length < 2 ? undefined : cells;
}
