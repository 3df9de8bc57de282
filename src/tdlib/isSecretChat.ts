/** TDLib gives secret chats a range of ids of their own. */
export const isSecretChat = (chatId: number): boolean => Math.abs(chatId + 2e12) <= 2 ** 31;
