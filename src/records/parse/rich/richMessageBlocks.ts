import { isTdObject, TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { RichMessageBlock, RichMessageTableCell } from "../../RichMessageBlock.ts";
import { maxDepth, readType } from "../readText.ts";
import type { FormattedText } from "../text/FormattedText.ts";
import { RichTextBuilder } from "./RichTextBuilder.ts";
import { appendCredit } from "./richMessageText.ts";
import { appendRichText, formulaSource, isRichTextType, richText } from "./richText.ts";

/** The tables and formulas of a "messageRichMessage" content. */
export function richMessageBlocks(content: TdObject | undefined): RichMessageBlock[] {
  const result: RichMessageBlock[] = [];
  if (content && readType(content) === "messageRichMessage") {
    collectBlocks(TdJson.obj(content, "message"), result, 0);
  }
  return result;
}

function collectBlocks(holder: TdObject | undefined, result: RichMessageBlock[], depth: number): void {
  if (!holder || depth > maxDepth) return;
  for (const block of TdJson.objects(holder, "blocks") ?? []) collectBlock(block, result, depth);
}

function collectBlock(block: TdObject, result: RichMessageBlock[], depth: number): void {
  switch (readType(block)?.replace(/^RichBlock/, "pageBlock")) {
    case "pageBlockTable": {
      const rows = tableRows(block.cells ?? block.rows);
      if (rows.length === 0) return;
      const caption = tableCaption(TdJson.obj(block, "caption"));
      result.push({ rows, caption: caption.text, captionEntities: caption.entities });
      return;
    }
    case "pageBlockMathematicalExpression": {
      const mathExpression = formulaSource(block);
      if (mathExpression.trim() !== "") {
        result.push({ rows: [], mathExpression, caption: "", captionEntities: [] });
      }
      return;
    }
    case "pageBlockCover": {
      const cover = TdJson.obj(block, "cover");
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

/** A rich text, or an object that holds one under "text" beside a credit. */
function tableCaption(caption: TdObject | undefined): FormattedText {
  const builder = new RichTextBuilder();
  if (caption) {
    const inner = isRichTextType(readType(caption)) ? undefined : TdJson.obj(caption, "text");
    appendRichText(builder, inner ?? caption);
    appendCredit(builder, caption);
  }
  return builder.build();
}

function tableRows(rows: unknown): RichMessageTableCell[][] {
  if (!Array.isArray(rows)) return [];
  return rows
    .map((row: unknown) => (isTdObject(row) ? row.cells : row))
    .filter((row): row is unknown[] => Array.isArray(row))
    .map((row) => row.filter(isTdObject).map(tableCell))
    .filter((row) => row.length > 0);
}

function tableCell(cell: TdObject): RichMessageTableCell {
  return {
    ...richText(TdJson.obj(cell, "text") ?? cell.content),
    isHeader: TdJson.boolean(cell, "is_header") ?? TdJson.boolean(cell, "isHeader") ?? false,
  };
}
