/*
 * Flattens a tree of rich texts into plain text plus entities. `appendRichText` goes down the tree
 * and writes into the builder it is given; `richText` starts a new builder for a text that stands
 * alone, so its offsets begin at 0. For a node that formats another text, the inner text is
 * written first and the entity is laid over it afterwards, which puts inner entities before outer
 * ones. `fallbackText` steps in when such a node has no inner text, and `linkTarget` finds where a
 * link leads.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { telegramLink } from "../../../tdlib/telegramLink.ts";
import { maxDepth, readText } from "../readText.ts";
import type { FormattedText } from "../text/FormattedText.ts";
import { RichTextBuilder } from "./RichTextBuilder.ts";

/** The rich texts around another one, with the entity that each becomes. */
const entityTypes: { readonly [T in td.RichText["@type"]]?: string } = {
  richTextBold: "textEntityTypeBold",
  richTextItalic: "textEntityTypeItalic",
  richTextUnderline: "textEntityTypeUnderline",
  richTextStrikethrough: "textEntityTypeStrikethrough",
  richTextSpoiler: "textEntityTypeSpoiler",
  richTextFixed: "textEntityTypeCode",
  richTextMentionName: "textEntityTypeMentionName",
  richTextUrl: "textEntityTypeTextUrl",
  richTextReferenceLink: "textEntityTypeTextUrl",
  richTextAnchorLink: "textEntityTypeTextUrl",
  richTextMention: "textEntityTypeTextUrl",
  richTextEmailAddress: "textEntityTypeEmailAddress",
  richTextPhoneNumber: "textEntityTypePhoneNumber",
  richTextHashtag: "textEntityTypeHashtag",
  richTextCashtag: "textEntityTypeCashtag",
  richTextBotCommand: "textEntityTypeBotCommand",
  richTextBankCardNumber: "textEntityTypeBankCardNumber",
  richTextMarked: "textEntityTypeMarked",
  richTextSubscript: "textEntityTypeSubscript",
  richTextSuperscript: "textEntityTypeSuperscript",
  richTextDateTime: "textEntityTypeDateTime",
};

/**
 * Goes by the prefix, so it also holds for "richTexts", and for names with that prefix that
 * `entityTypes` doesn't list.
 */
export function isRichText(object: TdObject): object is td.RichText {
  return readText(object, "@type")?.startsWith("richText") ?? false;
}

export function richText(value: td.RichText | undefined): FormattedText {
  const builder = new RichTextBuilder();
  appendRichText(builder, value);
  return builder.build();
}

/** The text without its formatting. */
export function richTextText(value: td.RichText | undefined): string {
  return richText(value).text;
}

/**
 * Adds to what the builder already holds, so offsets count from the start of the whole text. The
 * depth counts rich texts only: it starts at 0 for each text of a page block, however deep that
 * block lies. Whatever lies deeper than `maxDepth` is left out without an error.
 */
export function appendRichText(builder: RichTextBuilder, value: td.RichText | undefined, depth = 0): void {
  if (!value || depth > maxDepth) return;
  const start = builder.length;
  switch (value["@type"]) {
    // An anchor is a place to jump to and has no text to show.
    case "richTextAnchor":
      return;
    case "richTextPlain":
      builder.write(readText(value, "text") ?? "");
      return;
    case "richTexts":
      // The parts follow each other without a separator; blanks between them must be in the parts
      // themselves.
      for (const text of TdJson.objects(value, "texts") ?? []) appendRichText(builder, text, depth + 1);
      return;
    case "richTextCustomEmoji":
      builder.write(readText(value, "alternative_text") ?? "");
      // An emoji without an alternative text has length 0, so the builder adds no entity and the
      // id is lost with it.
      builder.entity(start, "textEntityTypeCustomEmoji", {
        customEmojiId: TdJson.int64(value, "custom_emoji_id"),
      });
      return;
    case "richTextIcon":
      builder.write(telegramText("composerImagePreview"));
      return;
    case "richTextMathematicalExpression":
      builder.write(readText(value, "expression") ?? "");
      builder.entity(start, "textEntityTypeMathematicalExpression");
      return;
  }
  const inner = TdJson.obj(value, "text");
  if (inner) appendRichText(builder, inner, depth + 1);
  else builder.write(fallbackText(value));

  const type = value["@type"];
  // Types without an entry keep their text and get no entity. The own-property check matters
  // because the type is a string from the data.
  const entityType = Object.hasOwn(entityTypes, type) ? entityTypes[type] : undefined;
  if (entityType) {
    // The details are read for all types alike and are undefined where they don't apply.
    builder.entity(start, entityType, {
      url: linkTarget(value),
      userId: TdJson.integer(value, "user_id"),
      time: timeOf(value),
    });
  }
}

/**
 * Only a date carries these two values; they are passed on as they came.
 */
function timeOf(value: td.RichText): td.textEntityTypeDateTime | undefined {
  if (value["@type"] !== "richTextDateTime") return undefined;
  const { unix_time, formatting_type } = value;
  return { "@type": "textEntityTypeDateTime", unix_time, formatting_type };
}

/**
 * `||` instead of `??` lets an empty url count as missing. An anchor link with the url "" and the
 * name "top" therefore leads to "#top".
 */
function linkTarget(value: td.RichText): string | undefined {
  switch (value["@type"]) {
    case "richTextUrl":
      return readText(value, "url") || undefined;
    case "richTextReferenceLink":
      return readText(value, "url") || anchorLink(readText(value, "reference_name"));
    case "richTextAnchorLink":
      return readText(value, "url") || anchorLink(readText(value, "anchor_name"));
    case "richTextMention": {
      const username = readText(value, "username");
      // A mention has no url of its own, so the link is made from the username.
      return username ? telegramLink(username) : undefined;
    }
    default:
      return undefined;
  }
}

/**
 * Without a name there is no link, rather than a bare "#".
 */
function anchorLink(name: string | undefined): string | undefined {
  return name ? `#${name}` : undefined;
}

/** What to show for a rich text that comes without a text of its own. */
function fallbackText(value: td.RichText): string {
  const prefixed = (prefix: string, name: string | undefined) => (name ? prefix + name : "");
  switch (value["@type"]) {
    case "richTextEmailAddress":
      return readText(value, "email_address") ?? "";
    case "richTextPhoneNumber":
      return readText(value, "phone_number") ?? "";
    case "richTextBankCardNumber":
      return readText(value, "bank_card_number") ?? "";
    case "richTextMention":
      return prefixed("@", readText(value, "username"));
    case "richTextHashtag":
      return prefixed("#", readText(value, "hashtag"));
    case "richTextCashtag":
      return prefixed("$", readText(value, "cashtag"));
    case "richTextBotCommand":
      return prefixed("/", readText(value, "bot_command"));
    case "richTextAnchorLink":
    case "richTextReferenceLink":
      return readText(value, "url") ?? "";
    case "richTextReference":
      return readText(value, "name") ?? "";
    default:
      return "";
  }
}
