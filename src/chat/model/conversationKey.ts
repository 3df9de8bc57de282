/** Names a chat, or one topic of a forum, for whatever is kept for it. */
export function conversationKey(chatId: number, topicId?: number): string {
  return topicId === undefined ? String(chatId) : `${chatId}/${topicId}`;
}
