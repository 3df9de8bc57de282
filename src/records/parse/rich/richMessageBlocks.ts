/*
 * Collects the tables and formulas of a rich message into a flat list, in the order in which they
 * are met. `collectBlocks` walks a list of blocks and `collectBlock` handles one of them; they
 * call each other for nested blocks and push into one shared array. Each table cell and caption is
 * a text of its own here, with offsets that start at 0.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { isTdObject, TdJson } from "../../../tdlib/TdJson.ts";
import type { RichMessageBlock, RichMessageTableCell } from "../../RichMessageBlock.ts";
import { maxDepth, readText } from "../readText.ts";
import { richText } from "./richText.ts";

/** The tables and formulas of a "messageRichMessage" content. */
export function richMessageBlocks(content: td.MessageContent | undefined): RichMessageBlock[] {
  const result: RichMessageBlock[] = [];
  if (content?.["@type"] === "messageRichMessage") collectBlocks(TdJson.obj(content, "message"), result, 0);
  return result;
}

function collectBlocks(
  holder: { readonly blocks: readonly td.PageBlock[] } | undefined,
  result: RichMessageBlock[],
  depth: number,
): void {
  // A list at depth 100 is still read, one at 101 is not.
  if (depth > maxDepth) return;
  for (const block of TdJson.objects(holder, "blocks") ?? []) collectBlock(block, result, depth);
}

function collectBlock(block: td.PageBlock, result: RichMessageBlock[], depth: number): void {
  switch (block["@type"]) {
    case "pageBlockTable": {
      const rows = tableRows(block.cells);
      // A table without a usable row is dropped together with its caption.
      if (rows.length === 0) return;
      const caption = richText(TdJson.obj(block, "caption"));
      result.push({ rows, caption: caption.text, captionEntities: caption.entities });
      return;
    }
    case "pageBlockMathematicalExpression": {
      const mathExpression = readText(block, "expression") ?? "";
      // Trimming only decides whether there is a formula; the expression is kept with its blanks.
      if (mathExpression.trim() !== "") {
        result.push({ rows: [], mathExpression, caption: "", captionEntities: [] });
      }
      return;
    }
    case "pageBlockCover": {
      const cover = TdJson.obj(block, "cover");
      // `collectBlock` doesn't check the depth itself, so a cover, which is one block and not a
      // list, needs the check here.
      if (cover && depth < maxDepth) collectBlock(cover, result, depth + 1);
      return;
    }
    case "pageBlockEmbeddedPost":
    case "pageBlockCollage":
    case "pageBlockSlideshow":
    case "pageBlockDetails":
      collectBlocks(block, result, depth + 1);
  }
}

function tableRows(rows: td.pageBlockTableCell[][]): RichMessageTableCell[][] {
  // The declared type doesn't bind the parsed data, so rows and cells are checked one by one:
  // `[[a, null], [], "x"]` becomes one row with one cell.
  if (!Array.isArray(rows)) return [];
  return rows
    .filter((row) => Array.isArray(row))
    .map((row) => row.filter((cell) => isTdObject(cell)).map((cell) => tableCell(cell)))
    .filter((row) => row.length > 0);
}

function tableCell(cell: td.pageBlockTableCell): RichMessageTableCell {
  return { ...richText(TdJson.obj(cell, "text")), isHeader: TdJson.boolean(cell, "is_header") ?? false };
}
