import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { maxDepth, readText, readType } from "../readText.ts";
import { type FormattedText, trimFormattedEnd } from "../text/FormattedText.ts";
import { RichTextBuilder } from "./RichTextBuilder.ts";
import { appendRichText, richTextText } from "./richText.ts";

/**
 * The page-like blocks of a TDLib `richMessage` as one formatted text; tables and formulas stand apart.
 * Absent when nothing but blanks would be left.
 */
export function richMessageText(message: TdObject | undefined): FormattedText | undefined {
  const blocks = message && TdJson.objects(message, "blocks");
  if (!blocks?.length) return undefined;
  const builder = new RichTextBuilder();
  for (const block of blocks) {
    const start = builder.length;
    appendPageBlock(builder, block, 0);
    if (builder.length > start) builder.blankLine();
  }
  const result = trimFormattedEnd(builder.build());
  return result.text === "" ? undefined : result;
}

/** The blocks that are no more than one rich text, with the field that holds it. */
const textFields: Readonly<Record<string, string>> = {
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

function appendPageBlock(builder: RichTextBuilder, block: TdObject, depth: number): void {
  if (depth > maxDepth) return;
  const start = builder.length;
  const type = readType(block) ?? "";
  switch (type) {
    case "pageBlockPreformatted":
      appendField(builder, block, "text");
      builder.entity(start, "textEntityTypePreCode", { language: readText(block, "language") });
      break;
    case "pageBlockList":
      appendListItems(builder, block, depth);
      break;
    case "pageBlockBlockQuote":
      appendBlocks(builder, block, depth);
      appendCredit(builder, block);
      builder.entity(start, "textEntityTypeBlockQuote");
      break;
    case "pageBlockPullQuote":
      appendField(builder, block, "text");
      appendCredit(builder, block);
      builder.entity(start, "textEntityTypeBlockQuote");
      break;
    case "pageBlockAnimation":
    case "pageBlockAudio":
    case "pageBlockPhoto":
    case "pageBlockVideo":
    case "pageBlockVoiceNote":
    case "pageBlockEmbedded":
    case "pageBlockMap":
      appendCaption(builder, block);
      break;
    case "pageBlockEmbeddedPost":
    case "pageBlockCollage":
    case "pageBlockSlideshow":
      appendBlocks(builder, block, depth);
      appendCaption(builder, block);
      break;
    case "pageBlockCover":
      appendPageBlock(builder, TdJson.obj(block, "cover") ?? {}, depth + 1);
      break;
    case "pageBlockDetails":
      appendField(builder, block, "header");
      builder.lineBreak();
      appendBlocks(builder, block, depth);
      break;
    case "pageBlockRelatedArticles":
      appendField(builder, block, "header");
      appendArticles(builder, block);
      break;
    case "pageBlockChatLink":
      builder.write(readText(block, "title") ?? "");
      break;
    default:
      if (Object.hasOwn(textFields, type)) appendField(builder, block, textFields[type]!);
  }
}

function appendField(builder: RichTextBuilder, holder: TdObject, key: string): void {
  appendRichText(builder, TdJson.obj(holder, key));
}

function appendBlocks(builder: RichTextBuilder, holder: TdObject, depth: number): void {
  for (const block of TdJson.objects(holder, "blocks") ?? []) {
    const start = builder.length;
    appendPageBlock(builder, block, depth + 1);
    if (builder.length > start) builder.lineBreak();
  }
}

function appendListItems(builder: RichTextBuilder, list: TdObject, depth: number): void {
  for (const item of TdJson.objects(list, "items") ?? []) {
    builder.write(listMarker(item));
    appendBlocks(builder, item, depth);
    // A picture without a caption leaves the marker alone on its line.
    builder.lineBreak();
  }
}

function listMarker(item: TdObject): string {
  if (TdJson.boolean(item, "has_checkbox")) return TdJson.boolean(item, "is_checked") ? "[x] " : "[ ] ";
  const label = readText(item, "label");
  return label ? `${label} ` : "- ";
}

function appendArticles(builder: RichTextBuilder, block: TdObject): void {
  for (const article of TdJson.objects(block, "articles") ?? []) {
    const title = readText(article, "title") ?? readText(article, "url");
    if (!title) continue;
    builder.lineBreak();
    builder.write(`- ${title}`);
  }
}

function appendCaption(builder: RichTextBuilder, block: TdObject): void {
  const caption = TdJson.obj(block, "caption");
  if (!caption) return;
  appendField(builder, caption, "text");
  appendCredit(builder, caption);
}

export function appendCredit(builder: RichTextBuilder, holder: TdObject): void {
  const credit = TdJson.obj(holder, "credit");
  if (!credit || richTextText(credit).trim() === "") return;
  builder.lineBreak();
  appendRichText(builder, credit);
}
