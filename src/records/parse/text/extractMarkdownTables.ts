/*
 * Cuts pipe tables out of a text and returns them as table blocks beside the text that is left.
 * The text is split into trimmed lines that remember their offsets; a barred line above a
 * separator opens a table, and the barred lines below it become its rows. The place of each table
 * is noted in text order, and one pass at the end cuts all of them and moves the entities. A text
 * without a table comes back as it was.
 */
import { emptyList } from "../../../base/emptyList.ts";
import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import type { RichMessageBlock, RichMessageTableCell } from "../../RichMessageBlock.ts";
import { type FormattedText, trimFormattedEnd } from "./FormattedText.ts";

interface TextWithTables extends FormattedText {
  readonly tables: readonly RichMessageBlock[];
}

interface Line {
  readonly text: string;
  readonly start: number;
}

interface Range {
  readonly start: number;
  readonly end: number;
}

/** "| --- | :--: |": at least two cells of dashes. */
const separatorRow = /^\|?\s*:?-{3,}:?\s*(?:\|\s*:?-{3,}:?\s*)+\|?$/;

/** Takes pipe tables out of a text; the entities of what is left move along. */
export function extractMarkdownTables(text: string, entities: readonly MessageTextEntity[]): TextWithTables {
  const unchanged = { text, entities, tables: emptyList };
  // A separator can't match without a bar and three dashes, so a text lacking either is spared the
  // splitting.
  if (!text.includes("|") || !text.includes("---")) return unchanged;

  const lines = splitLines(text);
  const tables: RichMessageBlock[] = [];
  const ranges: Range[] = [];
  for (let index = 0; index < lines.length - 1; index++) {
    const line = lines[index]!;
    if (!isBarred(line.text) || !separatorRow.test(lines[index + 1]!.text)) continue;
    const header = rowCells(line.text, true);
    if (!header) continue;
    const rows = [header];
    let next = index + 2;
    for (; next < lines.length; next++) {
      const row = rowCells(lines[next]!.text, false);
      if (!row) break;
      rows.push(row);
    }
    // A header and separator without a body row are no table and stay in the text.
    if (rows.length === 1) continue;

    // One blank line behind the table goes with it.
    if (lines[next]?.text === "") next++;
    tables.push({ rows, caption: "", captionEntities: [] });
    // The range reaches to the start of the next line, so the table's last line break is cut too.
    ranges.push({ start: line.start, end: lines[next]?.start ?? text.length });
    // The loop's own step then lands on the first line behind the table.
    index = next - 1;
  }
  if (tables.length === 0) return unchanged;
  return { ...withoutRanges(text, entities, ranges), tables };
}

/** Trimmed lines, and where each starts in the text. */
function splitLines(text: string): Line[] {
  let start = 0;
  return text.split("\n").map((line) => {
    const result = { text: line.trim(), start };
    // The one more is for the line break that split took away. Counting the untrimmed length keeps
    // the offsets true to the text.
    start += line.length + 1;
    return result;
  });
}

function isBarred(line: string): boolean {
  // A lone "|" would otherwise count as both its opening and its closing bar.
  return line.length > 1 && line.startsWith("|") && line.endsWith("|");
}

/** The cells of a trimmed line between bars; absent when it is no row of at least two. */
function rowCells(line: string, isHeader: boolean): RichMessageTableCell[] | undefined {
  if (!isBarred(line)) return undefined;
  const cells = splitCells(line.slice(1, -1));
  if (cells.length < 2) return undefined;
  return cells.map((cell) => ({
    text: cell.replaceAll("\\|", "|").trim(),
    entities: [],
    isHeader,
  }));
}

/** Bars divide, except behind a backslash. */
function splitCells(row: string): string[] {
  const cells: string[] = [];
  let start = 0;
  for (let index = 0; index < row.length; index++) {
    // The character behind a backslash is stepped over, so "a\|b|c" gives "a\|b" and "c"; rowCells
    // takes the backslash off later.
    if (row[index] === "\\") index++;
    else if (row[index] === "|") {
      cells.push(row.slice(start, index));
      start = index + 1;
    }
  }
  cells.push(row.slice(start));
  return cells;
}

function withoutRanges(
  text: string,
  entities: readonly MessageTextEntity[],
  ranges: readonly Range[],
): FormattedText {
  const parts: string[] = [];
  /** For each range, how much is gone once it is. */
  const removed: number[] = [];
  let copiedTo = 0;
  let total = 0;
  for (const { start, end } of ranges) {
    parts.push(text.slice(copiedTo, start));
    copiedTo = end;
    total += end - start;
    removed.push(total);
  }
  parts.push(text.slice(copiedTo));

  // An entity that overlaps a cut range is dropped, the others move left. With 10 to 30 cut, one
  // at 35 moves to 15, while one from 5 to 15 goes.
  const kept = entities.flatMap((entity) => {
    const before = countEndedBy(ranges, entity.offset);
    const following = ranges[before];
    if (following && following.start < entity.offset + entity.length) return [];
    return [{ ...entity, offset: entity.offset - (removed[before - 1] ?? 0) }];
  });
  return trimFormattedEnd({ text: parts.join(""), entities: kept });
}

/** How many of the ordered ranges end at or before the offset. */
function countEndedBy(ranges: readonly Range[], offset: number): number {
  // Halving works because the ranges are found in text order and don't overlap, so their ends
  // ascend.
  let low = 0;
  let high = ranges.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ranges[middle]!.end <= offset) low = middle + 1;
    else high = middle;
  }
  return low;
}
