import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import { readType } from "../readText.ts";
import { richMessageText } from "../rich/richMessageText.ts";
import { textEntities } from "./textEntities.ts";

const captionTypes = new Set([
  "messageAnimation",
  "messageAudio",
  "messageDocument",
  "messagePaidMedia",
  "messagePhoto",
  "messageVideo",
  "messageVoiceNote",
]);

/** The TDLib `formattedText` of a content: its text or its caption. */
export function formattedTextForContent(content: TdObject): TdObject | undefined {
  const type = readType(content);
  if (type === "messageText") return TdJson.obj(content, "text");
  return captionTypes.has(type ?? "") ? TdJson.obj(content, "caption") : undefined;
}

export function messageTextEntities(content: TdObject | undefined): readonly MessageTextEntity[] {
  if (!content) return [];
  if (readType(content) === "messageRichMessage") {
    return richMessageText(TdJson.obj(content, "message"))?.entities ?? [];
  }
  return textEntities(formattedTextForContent(content));
}
