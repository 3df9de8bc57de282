/*
 * Decides what text a message shows and keeps the sent text beside it. Rich messages get both from
 * their blocks. For the others `ownText` comes first: if it has nothing, a placeholder is shown,
 * and otherwise `shownText` looks for markdown and tables, except in service messages. Source
 * entities belong to the source text, shown entities to the shown one; their offsets must not be
 * mixed.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ChatMessage } from "../../ChatMessage.ts";
import { readText, readType } from "../readText.ts";
import { richMessageText } from "../rich/richMessageText.ts";
import { formattedTextForContent } from "./contentEntities.ts";
import type { FormattedText } from "./FormattedText.ts";
import { containsPublicMention, markdownText } from "./markdownText.ts";
import { ownText, placeholderText } from "./ownText.ts";
import { isServiceContent } from "./serviceText.ts";
import { textEntities } from "./textEntities.ts";
import { withMarkdownTables } from "./withMarkdownTables.ts";

type ContentText = Pick<
  ChatMessage,
  "text" | "textEntities" | "sourceText" | "sourceEntities" | "isPlaceholder"
>;

/** The text to show, beside the one that was sent: markdown and pipe tables are read out of the former. */
export function contentText(content: td.MessageContent | undefined, isChannel = false): ContentText {
  if (content?.["@type"] === "messageRichMessage") return richContentText(content);

  const formatted = content && formattedTextForContent(content);
  const sourceEntities = textEntities(formatted);
  const own = content && ownText(content, isChannel);
  // Only undefined leads to the placeholder; an empty string counts as a text.
  if (own === undefined) {
    return {
      text: placeholderText(content),
      textEntities: emptyList,
      sourceText: readText(formatted, "text") ?? "",
      sourceEntities,
      isPlaceholder: true,
    };
  }
  const written = { text: own, entities: sourceEntities };
  // The words of a service message are taken literally, so signs in them don't turn into
  // formatting.
  const { text, entities } = isServiceContent(readType(content)) ? written : shownText(written);
  return {
    text,
    textEntities: entities,
    sourceText: readText(formatted, "text") ?? own,
    sourceEntities,
    isPlaceholder: false,
  };
}

/**
 * The blocks already carry their formatting, so shown and source text are the same here. Only the
 * placeholder differs: it is shown, while the source stays empty.
 */
function richContentText(content: td.messageRichMessage): ContentText {
  const rich = richMessageText(TdJson.obj(content, "message"));
  const entities = rich?.entities ?? emptyList;
  return {
    text: rich?.text ?? placeholderText(content),
    textEntities: entities,
    sourceText: rich?.text ?? "",
    sourceEntities: entities,
    isPlaceholder: rich === undefined,
  };
}

/** What somebody wrote, with the markdown that nobody has turned into entities yet. */
export function shownText(written: FormattedText): FormattedText {
  // Markdown is read only when there are no entities yet, since removing its signs would shift
  // their offsets.
  const { text, entities } = written;
  // An address that Telegram doesn't know may hold any character.
  const hasMarkdown = entities.length === 0 && !containsPublicMention(text) && !text.includes("://");
  // When `markdownText` yields nothing, the text goes on as written; tables are looked for in both
  // cases.
  return withMarkdownTables((hasMarkdown && markdownText(text)) || written);
}
