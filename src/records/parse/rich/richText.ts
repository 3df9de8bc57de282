import { telegramText } from "../../../l10n/telegramText.ts";
import { isTdObject, TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";
import { maxDepth, readText, readType } from "../readText.ts";
import type { FormattedText } from "../text/FormattedText.ts";
import { RichTextBuilder } from "./RichTextBuilder.ts";

const entityTypes: Readonly<Record<string, string>> = {
  richTextBold: "textEntityTypeBold",
  textBold: "textEntityTypeBold",
  richTextItalic: "textEntityTypeItalic",
  textItalic: "textEntityTypeItalic",
  richTextUnderline: "textEntityTypeUnderline",
  textUnderline: "textEntityTypeUnderline",
  richTextStrikethrough: "textEntityTypeStrikethrough",
  textStrike: "textEntityTypeStrikethrough",
  richTextSpoiler: "textEntityTypeSpoiler",
  richTextCode: "textEntityTypeCode",
  richTextFixed: "textEntityTypeCode",
  textFixed: "textEntityTypeCode",
  richTextTextMention: "textEntityTypeMentionName",
  richTextMentionName: "textEntityTypeMentionName",
  richTextUrl: "textEntityTypeTextUrl",
  textUrl: "textEntityTypeTextUrl",
  richTextReferenceLink: "textEntityTypeTextUrl",
  richTextAnchorLink: "textEntityTypeTextUrl",
  richTextMention: "textEntityTypeTextUrl",
  richTextEmailAddress: "textEntityTypeEmailAddress",
  textEmail: "textEntityTypeEmailAddress",
  richTextPhoneNumber: "textEntityTypePhoneNumber",
  textPhone: "textEntityTypePhoneNumber",
  richTextHashtag: "textEntityTypeHashtag",
  richTextCashtag: "textEntityTypeCashtag",
  richTextBotCommand: "textEntityTypeBotCommand",
  richTextBankCardNumber: "textEntityTypeBankCardNumber",
  richTextMarked: "textEntityTypeMarked",
  textMarked: "textEntityTypeMarked",
  richTextSubscript: "textEntityTypeSubscript",
  textSubscript: "textEntityTypeSubscript",
  richTextSuperscript: "textEntityTypeSuperscript",
  textSuperscript: "textEntityTypeSuperscript",
  richTextDateTime: "textEntityTypeDateTime",
};

const otherRichTextTypes = new Set(["textEmpty", "textPlain", "textConcat", "textImage", "textAnchor"]);

export function isRichTextType(type: string | undefined): boolean {
  if (type === undefined) return false;
  return type.startsWith("richText") || otherRichTextTypes.has(type) || Object.hasOwn(entityTypes, type);
}

export function richText(value: unknown): FormattedText {
  const builder = new RichTextBuilder();
  appendRichText(builder, value);
  return builder.build();
}

/** The text without its formatting. */
export function richTextText(value: unknown): string {
  return richText(value).text;
}

export function appendRichText(builder: RichTextBuilder, value: unknown, depth = 0): void {
  if (depth > maxDepth) return;
  if (typeof value === "string") builder.write(value);
  else if (Array.isArray(value)) for (const element of value) appendRichText(builder, element, depth + 1);
  else if (isTdObject(value)) appendRichTextObject(builder, value, depth);
}

function appendRichTextObject(builder: RichTextBuilder, value: TdObject, depth: number): void {
  const type = (readType(value) ?? "").replace(/^RichText/, "richText");
  const start = builder.length;
  switch (type) {
    case "textEmpty":
    case "textAnchor":
    case "richTextAnchor":
      return;
    case "textPlain":
    case "richTextPlain":
      builder.write(readText(value, "text") ?? "");
      return;
    case "richText":
    case "richTexts":
    case "textConcat":
      for (const text of TdJson.objects(value, "texts") ?? []) appendRichText(builder, text, depth + 1);
      return;
    case "richTextCustomEmoji":
      builder.write(firstText(value, "alternative_text", "text", "emoji"));
      builder.entity(start, "textEntityTypeCustomEmoji", {
        customEmojiId: TdJson.int64(value, "custom_emoji_id"),
      });
      return;
    case "richTextIcon":
    case "textImage":
      builder.write(telegramText("composerImagePreview"));
      return;
    case "richTextMathematicalExpression":
      builder.write(formulaSource(value));
      builder.entity(start, "textEntityTypeMathematicalExpression");
      return;
  }
  if (value.text !== undefined && value.text !== null) appendRichText(builder, value.text, depth + 1);
  else builder.write(fallbackText(type, value));

  const entityType = Object.hasOwn(entityTypes, type) ? entityTypes[type] : undefined;
  if (entityType) builder.entity(start, entityType, { url: linkTarget(type, value), userId: userId(value) });
}

export function formulaSource(formula: TdObject): string {
  return firstText(formula, "expression", "formula", "source");
}

function firstText(value: TdObject, ...keys: string[]): string {
  for (const key of keys) {
    const text = readText(value, key);
    if (text !== undefined) return text;
  }
  return "";
}

function linkTarget(type: string, value: TdObject): string | undefined {
  switch (type) {
    case "richTextUrl":
    case "textUrl":
    case "richTextReferenceLink":
    case "richTextAnchorLink": {
      const url = readText(value, "url") || readText(value, "href");
      const name = firstText(value, "anchor_name", "reference_name", "name");
      return url || (name ? `#${name}` : undefined);
    }
    case "richTextMention": {
      const username = readText(value, "username");
      return username ? telegramLink(username) : undefined;
    }
    default:
      return undefined;
  }
}

function userId(value: TdObject): number | undefined {
  const mention = TdJson.obj(value, "text_mention") ?? {};
  return (
    TdJson.integer(value, "user_id") ??
    TdJson.integer(TdJson.obj(value, "user"), "id") ??
    TdJson.integer(mention, "user_id") ??
    TdJson.integer(TdJson.obj(mention, "user"), "id")
  );
}

/** What to show for a rich text that comes without a text of its own. */
function fallbackText(type: string, value: TdObject): string {
  const alternative = readText(value, "alternative_text");
  if (alternative !== undefined) return alternative;
  const prefixed = (prefix: string, ...keys: string[]): string => {
    const name = firstText(value, ...keys);
    return name && prefix + name;
  };
  switch (type) {
    case "richTextDateTime":
      return firstText(value, "time_text", "datetime", "format");
    case "richTextEmailAddress":
      return firstText(value, "email_address");
    case "richTextPhoneNumber":
      return firstText(value, "phone_number");
    case "richTextBankCardNumber":
      return firstText(value, "bank_card_number", "number");
    case "richTextMention":
      return prefixed("@", "username");
    case "richTextHashtag":
      return prefixed("#", "hashtag");
    case "richTextCashtag":
      return prefixed("$", "cashtag");
    case "richTextBotCommand":
      return prefixed("/", "bot_command", "command");
    case "richTextAnchorLink":
    case "richTextReferenceLink":
      return firstText(value, "name", "url");
    case "richTextReference":
      return firstText(value, "name");
    default:
      return "";
  }
}
