import type { ChatTarget } from "../../navigation/Pages.ts";

const key = "openChat";

/** The chat that is open in this window, for the page that comes after a reload. A new window begins without one. */
export class OpenChatMemory {
  constructor(private readonly slot: number) {}

  /** Null when the window showed none, or another account. */
  recall(): ChatTarget | null {
    const stored = JSON.parse(sessionStorage.getItem(key) ?? "null");
    if (stored?.slot !== this.slot) return null;
    const { chatId, topicId, title } = stored;
    return { chatId, topicId, title };
  }

  keep(chat: ChatTarget | null): void {
    if (chat) {
      const { chatId, topicId, title } = chat;
      sessionStorage.setItem(key, JSON.stringify({ slot: this.slot, chatId, topicId, title }));
    } else sessionStorage.removeItem(key);
  }
}
