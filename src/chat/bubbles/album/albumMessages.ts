import { ChatMessage } from "../../../records/ChatMessage.ts";
import { hasCaption } from "../hasCaption.ts";

/**
 * The message that the album's menu is about: the one that was pressed, if it is a file or has a caption, else best one that
 * can be edited, with a caption.
 */
export function albumMenuMessage(messages: readonly ChatMessage[], pressed?: ChatMessage): ChatMessage {
  if (pressed && (hasCaption(pressed) || ChatMessage.isAlbumFileMedia(pressed))) return pressed;
  return (
    messages.find((message) => hasCaption(message) && ChatMessage.canEditInComposer(message)) ??
    messages.find(hasCaption) ??
    messages.find(ChatMessage.canEditInComposer) ??
    messages[0]!
  );
}

/** Documents and pieces of music, which are listed and not tiled. */
export function isFileAlbum(messages: readonly ChatMessage[]): boolean {
  return messages.every(ChatMessage.isAlbumFileMedia);
}
