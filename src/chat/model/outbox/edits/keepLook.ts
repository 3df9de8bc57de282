import type { linkPreviewOptions, Message } from "../../../../../protocol/generated/td.ts";
import type { ComposedText } from "../../records/TextEntityInput.ts";
import { wordsOf } from "../../sending/mediaParts.ts";
import type { TextEdit } from "./TextEdit.ts";

/** An edit changes words alone: the message goes on showing its link, or its caption, as it did. */
export function keepLook({ content: before }: Message, edit: TextEdit): void {
  const { content } = edit;
  if (content["@type"] !== "inputMessageText") return;
  if (edit.isCaption)
    edit.isCaptionAbove = "show_caption_above_media" in before && before.show_caption_above_media;
  else if (before["@type"] === "messageText" && before.link_preview_options) {
    const options = fitting(before.link_preview_options, wordsOf(content));
    edit.content = { ...content, link_preview_options: options };
  }
}

/** The link may be gone from the text. */
function fitting(options: linkPreviewOptions, { text, entities }: ComposedText): linkPreviewOptions {
  const link = options.url.replace(/^\w+:\/\/|\/$/g, "");
  const links = entities.map(({ type }) => (type && "url" in type ? type.url : ""));
  return [text, ...links].some((one) => one?.includes(link)) ? options : { ...options, url: "" };
}
