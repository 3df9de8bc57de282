import type { ChatMessage } from "../../records/ChatMessage.ts";

/** What a channel published at once: a message, or all of an album. */
export interface Post {
  readonly chatId: number;
  /** Never empty; the oldest first. The same list object as long as none of them changed. */
  readonly messages: readonly ChatMessage[];
}

export const Post = {
  /** Stays the same whatever becomes of the post, also when a part of an album is deleted. */
  key({ chatId, messages }: Post): string {
    const { id, mediaAlbumId } = messages[0]!;
    return mediaAlbumId === 0n ? `${chatId}:${id}` : `${chatId}:album${mediaAlbumId}`;
  },

  /** Telegram keeps reactions and comments of an album at one of its messages. */
  discussed: ({ messages }: Post): ChatMessage =>
    messages.find(({ commentCount, reactions }) => commentCount > 0 || reactions.length > 0) ?? messages[0]!,
};
