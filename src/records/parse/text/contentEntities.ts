/*
 * Finds the formatted text within a message content and reads its entities. Rich messages take a
 * separate path, since their entities only arise while their blocks are turned into text.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import { richMessageText } from "../rich/richMessageText.ts";
import { textEntities } from "./textEntities.ts";

/**
 * Contents whose text is in `caption`; for types neither here nor "messageText" the result is
 * undefined.
 */
const captionTypes: ReadonlySet<td.MessageContent["@type"]> = new Set([
  "messageAnimation",
  "messageAudio",
  "messageDocument",
  "messagePaidMedia",
  "messagePhoto",
  "messageVideo",
  "messageVoiceNote",
]);

/** The text or the caption of a content. */
export function formattedTextForContent(content: td.MessageContent): td.formattedText | undefined {
  if (content["@type"] === "messageText") return TdJson.obj(content, "text");
  return captionTypes.has(content["@type"]) ? TdJson.obj(content, "caption") : undefined;
}

export function messageTextEntities(content: td.MessageContent | undefined): readonly MessageTextEntity[] {
  if (!content) return [];
  if (content["@type"] === "messageRichMessage") {
    // These offsets fit the text that `richMessageText` builds.
    return richMessageText(TdJson.obj(content, "message"))?.entities ?? [];
  }
  return textEntities(formattedTextForContent(content));
}
