/** Names a chat, or one topic of a forum, wherever something is kept by the place it was written in. */
export function placeOf(chatId: number, topicId?: number): string {
  return topicId === undefined ? String(chatId) : `${chatId}/${topicId}`;
}
