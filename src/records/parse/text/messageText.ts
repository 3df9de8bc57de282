import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { previewText } from "../../previewText.ts";
import { readText, readType } from "../readText.ts";
import { contentText } from "./contentText.ts";

/** The words that stand for a content in lists and notifications. */
export function messageText(content: td.MessageContent, isChannel = false): string {
  return previewText({ contentType: readType(content), ...contentText(content, isChannel) });
}

/** The plain text of a chat's draft; empty for drafts of another kind. */
export function draftText(draft: td.draftMessage | undefined): string {
  const content = TdJson.obj(draft, "content");
  if (content?.["@type"] !== "draftMessageContentText") return "";
  return readText(TdJson.obj(content, "text"), "text") ?? "";
}
