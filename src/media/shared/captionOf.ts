import type { ChatMessage } from "../../records/ChatMessage.ts";

/** What the sender wrote; empty when the text only names the content. */
export function captionOf({ text, isPlaceholder }: ChatMessage): string {
  return isPlaceholder ? "" : text.trim();
}
