/*
 * Writes the open chat to the preferences and hands it back only when the browser reports that
 * this page was reloaded.
 */
import { Reader } from "../../base/Reader.ts";
import { reportError } from "../../base/reportError.ts";
import { sameData } from "../../base/sameData.ts";
import type { ChatTarget } from "../../navigation/Pages.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { StoredValue } from "../../platform/StoredValue.ts";

const readChat = Reader.fields<ChatTarget>({
  chatId: Reader.number,
  title: Reader.text,
  topicId: Reader.optional(Reader.number),
  messageId: Reader.optional(Reader.number),
});

/** The chat that is open in this window, for the page that comes after a reload. A new window begins without one. */
export class OpenChatMemory {
  private readonly stored: StoredValue<ChatTarget | null>;

  constructor(preferences: Preferences) {
    this.stored = new StoredValue(preferences, "openChat", (chat) => (chat ? readChat(chat) : null));
  }

  recall(): ChatTarget | null {
    // The list can be empty, in which case nothing is recalled.
    const [navigation] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    return navigation?.type === "reload" ? this.stored.value : null;
  }

  keep(chat: ChatTarget | null): void {
    // The message is left out: a chat opened at message 70 comes back without that position.
    const kept = chat && { chatId: chat.chatId, topicId: chat.topicId, title: chat.title };
    // The main view calls this on each of its notifications, so equal data is not written again.
    if (!sameData(kept, this.stored.value)) this.stored.set(kept).catch(reportError);
  }
}
