/*
 * Joins the worded parts of a message, its own text and then the title and description of its
 * link, into one formatted text with a line for each part.
 */
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";

/** What a translator gets of a message: what it says, and what is said of its link. */
export function translatedWords({ isPlaceholder, linkPreview, ...message }: ChatMessage): FormattedText {
  const parts: FormattedText[] = [
    { text: isPlaceholder ? "" : message.text, entities: message.textEntities },
    { text: linkPreview?.title ?? "", entities: [] },
    { text: linkPreview?.description ?? "", entities: linkPreview?.descriptionEntities ?? [] },
  ];
  let text = "";
  const entities: MessageTextEntity[] = [];
  // Blank parts add no empty line. Others stay untrimmed, so their offsets still fit.
  for (const part of parts.filter((one) => one.text.trim() !== "")) {
    if (text !== "") text += "\n";
    const start = text.length;
    // After "Hi" and "News", an entity at 0 in the description moves to 8.
    entities.push(...part.entities.map((entity) => ({ ...entity, offset: start + entity.offset })));
    text += part.text;
  }
  return { text, entities };
}
