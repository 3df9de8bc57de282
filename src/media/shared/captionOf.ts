import type { ChatMessage } from "../../records/ChatMessage.ts";
import { coveredText } from "../../records/coveredText.ts";

/** What the sender wrote, as far as it is no spoiler; empty when the text only names the content. */
export function captionOf({ isPlaceholder, text, textEntities }: ChatMessage): string {
  return isPlaceholder ? "" : coveredText(text, textEntities).trim();
}
