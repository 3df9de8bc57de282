/*
 * Turns the blocks of a rich message into one text with entities over it. `richMessageText` passes
 * a single builder through the whole tree: `appendPageBlock` picks the way to write a block, and
 * `appendBlocks` leads back to it for nested ones. The functions here write in reading order and
 * take `builder.length` beforehand as the start of an entity, so offsets fit the whole text.
 * Top-level blocks are parted by an empty line, nested ones by a single break, and what is left
 * over at the end is trimmed last.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { isTdObject, TdJson } from "../../../tdlib/TdJson.ts";
import { photoAttachment } from "../media/photoAttachment.ts";
import { maxDepth, readText } from "../readText.ts";
import type { FormattedText } from "../text/FormattedText.ts";
import { RichTextBuilder } from "./RichTextBuilder.ts";
import { appendRichText, richTextText } from "./richText.ts";

/** The page-like blocks of a message as one formatted text; absent when there would be nothing but blanks. */
export function richMessageText(message: td.richMessage | undefined): FormattedText | undefined {
  const blocks = TdJson.objects(message, "blocks");
  if (!blocks?.length) return undefined;
  const builder = new RichTextBuilder();
  for (const block of blocks) {
    const start = builder.length;
    appendPageBlock(builder, block, 0);
    if (builder.length > start) builder.blankLine();
  }
  // The last block leaves an empty line behind it, which has to go before the test for an empty
  // text.
  const result = withoutEnd(builder.build());
  return result.text === "" ? undefined : result;
}

/** Cuts off the blanks at the end, and the formatting with them. */
function withoutEnd({ text, entities }: FormattedText): FormattedText {
  // A quote over "B\tC\n" has length 4 and shrinks to 3. An entity that starts in the cut part is
  // dropped, as it would point behind the text.
  const trimmed = text.trimEnd();
  return {
    text: trimmed,
    entities: entities
      .filter(({ offset }) => offset < trimmed.length)
      .map((entity) => ({ ...entity, length: Math.min(entity.length, trimmed.length - entity.offset) })),
  };
}

type BlockHolder = { readonly blocks: readonly td.PageBlock[] };

/**
 * The fields that `textFields` may name; each holds a rich text.
 */
type TextField = "author" | "footer" | "header" | "kicker" | "subheader" | "subtitle" | "text" | "title";

/** The blocks that are no more than one rich text, with the field that holds it. */
const textFields: { readonly [T in td.PageBlock["@type"]]?: TextField } = {
  pageBlockTitle: "title",
  pageBlockSubtitle: "subtitle",
  pageBlockAuthorDate: "author",
  pageBlockHeader: "header",
  pageBlockSubheader: "subheader",
  pageBlockSectionHeading: "text",
  pageBlockParagraph: "text",
  pageBlockThinking: "text",
  pageBlockKicker: "kicker",
  pageBlockFooter: "footer",
};

/** What a text can't hold stands there by its name. */
const mediaNames = {
  pageBlockAnimation: "chatVideoPlaceholder",
  pageBlockAudio: "tdMessageMusic",
  pageBlockMap: "composerLocationPreview",
  pageBlockVideo: "chatVideoPlaceholder",
  pageBlockVoiceNote: "composerVoicePreview",
} as const;

/**
 * These become bold as a whole, on top of the formatting within them.
 */
const headings: ReadonlySet<td.PageBlock["@type"]> = new Set([
  "pageBlockTitle",
  "pageBlockHeader",
  "pageBlockSubheader",
  "pageBlockSectionHeading",
]);

/**
 * Writes one block at the end of the builder. `start` is taken before anything is written, and
 * `builder.entity` covers what came after it, so an entity must be added after its text. A block
 * that wrote nothing gets no entity.
 */
function appendPageBlock(builder: RichTextBuilder, block: td.PageBlock, depth: number): void {
  if (depth > maxDepth) return;
  const start = builder.length;
  switch (block["@type"]) {
    case "pageBlockPreformatted":
      appendRichText(builder, TdJson.obj(block, "text"));
      builder.entity(start, "textEntityTypePreCode", { language: readText(block, "language") });
      break;
    case "pageBlockTable":
      appendTable(builder, block);
      break;
    case "pageBlockMathematicalExpression":
      // Trimmed before writing, so that the entity covers the formula without blanks around it.
      builder.write(readText(block, "expression")?.trim() ?? "");
      builder.entity(start, "pageBlockMathematicalExpression");
      break;
    case "pageBlockList":
      appendListItems(builder, block, depth);
      break;
    case "pageBlockBlockQuote":
      appendBlocks(builder, block, depth);
      // The credit is written before the entity is added and so belongs to the quote.
      appendCredit(builder, block);
      builder.entity(start, "textEntityTypeBlockQuote");
      break;
    case "pageBlockPullQuote":
      appendRichText(builder, TdJson.obj(block, "text"));
      appendCredit(builder, block);
      builder.entity(start, "textEntityTypeBlockQuote");
      break;
    case "pageBlockPhoto":
      // Without an image this writes nothing, and the caption stands alone.
      appendPhoto(builder, block);
      appendCaption(builder, block);
      break;
    case "pageBlockAnimation":
    case "pageBlockAudio":
    case "pageBlockVideo":
    case "pageBlockVoiceNote":
    case "pageBlockMap":
      builder.write(telegramText(mediaNames[block["@type"]]));
      // Puts the caption on its own line: "[Video]", then "The sea".
      builder.lineBreak();
      appendCaption(builder, block);
      break;
    case "pageBlockEmbedded":
      appendCaption(builder, block);
      break;
    case "pageBlockEmbeddedPost":
    case "pageBlockCollage":
    case "pageBlockSlideshow":
      appendBlocks(builder, block, depth);
      appendCaption(builder, block);
      break;
    case "pageBlockCover": {
      const cover = TdJson.obj(block, "cover");
      // A cover holds one block instead of a list, so the depth is raised here and not by
      // `appendBlocks`.
      if (cover) appendPageBlock(builder, cover, depth + 1);
      break;
    }
    case "pageBlockDetails":
      appendRichText(builder, TdJson.obj(block, "header"));
      builder.lineBreak();
      appendBlocks(builder, block, depth);
      break;
    case "pageBlockRelatedArticles":
      appendRichText(builder, TdJson.obj(block, "header"));
      appendArticles(builder, block);
      break;
    case "pageBlockChatLink":
      builder.write(readText(block, "title") ?? "");
      break;
    default: {
      // The type comes from the data: `Object.hasOwn` keeps a name such as "constructor" from
      // finding something inherited. A type that isn't in the table writes nothing.
      const field = Object.hasOwn(textFields, block["@type"]) && textFields[block["@type"]];
      if (field) appendRichText(builder, TdJson.obj(block, field));
      if (headings.has(block["@type"])) builder.entity(start, "textEntityTypeBold");
    }
  }
}

/**
 * Writes nested blocks, each on lines of its own. The depth rises here, so callers pass their own
 * depth on unchanged.
 */
function appendBlocks(builder: RichTextBuilder, holder: BlockHolder, depth: number): void {
  for (const block of TdJson.objects(holder, "blocks") ?? []) {
    const start = builder.length;
    appendPageBlock(builder, block, depth + 1);
    if (builder.length > start) builder.lineBreak();
  }
}

/**
 * The text gets only a label; the picture travels in the entity over it. The text is therefore the
 * same whatever the state of the download.
 */
function appendPhoto(builder: RichTextBuilder, { photo, has_spoiler }: td.pageBlockPhoto): void {
  const { image, imageWidth, imageHeight } = photoAttachment(photo);
  if (!image) return;
  const start = builder.length;
  builder.write(telegramText("composerImagePreview"));
  const picture = { image, imageWidth, imageHeight, hasSpoiler: has_spoiler };
  builder.entity(start, "pageBlockPhoto", { picture });
  builder.lineBreak();
}

/** The cells of a row have tabs between them, as everywhere else where a table is a text. */
function appendTable(builder: RichTextBuilder, table: td.pageBlockTable): void {
  const cells = tableCells(table);
  // Leaves before the caption is written: a table without cells shows nothing at all.
  if (cells.length === 0) return;
  appendRichText(builder, TdJson.obj(table, "caption"));
  builder.lineBreak();
  // Taken after the caption, which is not part of the table's entity.
  const start = builder.length;
  // These callbacks write the text while they build the ranges, so rows and cells must be visited
  // in order. Breaks and tabs go before all but the first, which leaves none at the end.
  const rows = cells.map((row, index) => {
    if (index > 0) builder.write("\n");
    return row.map((cell, column) => {
      if (column > 0) builder.write("\t");
      const from = builder.length;
      appendRichText(builder, TdJson.obj(cell, "text"));
      const isHeader = TdJson.boolean(cell, "is_header") ?? false;
      // Relative to the table: in "B\tC" the first cell is 0 to 1 and the second 2 to 3, wherever
      // the table stands. An empty cell has equal ends.
      return { start: from - start, end: builder.length - start, isHeader };
    });
  });
  builder.entity(start, "pageBlockTable", { rows });
}

/**
 * Keeps arrays of objects only and drops rows that end up empty, so later code can rely on at
 * least one cell in a row.
 */
function tableCells({ cells }: td.pageBlockTable): td.pageBlockTableCell[][] {
  if (!Array.isArray(cells)) return [];
  return cells
    .filter((row) => Array.isArray(row))
    .map((row) => row.filter((cell) => isTdObject(cell)))
    .filter((row) => row.length > 0);
}

function appendListItems(builder: RichTextBuilder, list: td.pageBlockList, depth: number): void {
  for (const item of TdJson.objects(list, "items") ?? []) {
    // The marker is written first, so the item's first block continues on the same line.
    builder.write(listMarker(item));
    appendBlocks(builder, item, depth);
    // A picture without a caption leaves the marker alone on its line.
    builder.lineBreak();
  }
}

/**
 * A checkbox wins over a label, and one without `is_checked` counts as open. A missing or empty
 * label becomes a dash.
 */
function listMarker(item: td.pageBlockListItem): string {
  if (TdJson.boolean(item, "has_checkbox")) return TdJson.boolean(item, "is_checked") ? "[x] " : "[ ] ";
  const label = readText(item, "label");
  return label ? `${label} ` : "- ";
}

function appendArticles(builder: RichTextBuilder, block: td.pageBlockRelatedArticles): void {
  for (const article of TdJson.objects(block, "articles") ?? []) {
    const title = readText(article, "title") ?? readText(article, "url");
    if (!title) continue;
    // The break comes before the line: it ends the header or the previous article, and an article
    // that is skipped leaves no gap.
    builder.lineBreak();
    builder.write(`- ${title}`);
  }
}

function appendCaption(builder: RichTextBuilder, block: { readonly caption?: td.pageBlockCaption }): void {
  const caption = TdJson.obj(block, "caption");
  if (!caption) return;
  appendRichText(builder, TdJson.obj(caption, "text"));
  appendCredit(builder, caption);
}

function appendCredit(builder: RichTextBuilder, holder: { readonly credit?: td.RichText }): void {
  const credit = TdJson.obj(holder, "credit");
  // The credit is rendered once on its own to see whether it is blank. Otherwise " " would already
  // have begun a new line.
  if (!credit || richTextText(credit).trim() === "") return;
  builder.lineBreak();
  appendRichText(builder, credit);
}
