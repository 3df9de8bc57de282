import type { ChatMessage } from "../../records/ChatMessage.ts";

/** Its sender wrote something to what it brings. */
export function hasCaption(message: ChatMessage): boolean {
  return !message.isPlaceholder && message.text.trim() !== "";
}
