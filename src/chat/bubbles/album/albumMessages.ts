import { ChatMessage } from "../../../records/ChatMessage.ts";
import { hasCaption } from "../hasCaption.ts";

/** The message whose caption the album shows. */
export function captionedMessage(messages: readonly ChatMessage[]): ChatMessage | undefined {
  return messages.find(hasCaption);
}

/** The message that the album's menu is about: best one that can be edited, with a caption. */
export function albumMenuMessage(messages: readonly ChatMessage[]): ChatMessage {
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
