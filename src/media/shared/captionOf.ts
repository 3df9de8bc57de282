import type { ChatMessage } from "../../records/ChatMessage.ts";
import { readableText } from "../../records/readableText.ts";

/** What the sender wrote, as far as it is no spoiler; empty when the text only names the content. */
export function captionOf(message: ChatMessage): string {
  return message.isPlaceholder ? "" : readableText(message).trim();
}
