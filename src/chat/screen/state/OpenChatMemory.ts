import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { Reader } from "../../../base/Reader.ts";
import { reportError } from "../../../base/reportError.ts";
import { sameData } from "../../../base/sameData.ts";
import type { ChatTarget } from "../../../navigation/Pages.ts";
import type { Preferences } from "../../../platform/Preferences.ts";
import { StoredValue } from "../../../platform/StoredValue.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { conversationKey } from "../../model/conversationKey.ts";

const readChat = Reader.fields<ChatTarget>({
  chatId: Reader.number,
  title: Reader.text,
  topicId: Reader.optional(Reader.number),
  messageId: Reader.optional(Reader.number),
});

/**
 * The chat that is open in this window, for the page that comes after a reload. A new window begins without one, and so
 * does a page after one that never came to show the chat: it would stop the program again.
 */
export class OpenChatMemory extends ChangeNotifier {
  private readonly stored: StoredValue<ChatTarget | null>;
  private open: ChatTarget | null = null;
  private readonly drawn = new Set<string>();
  /** Where conversations went on that ended before the user's eyes. */
  private readonly moved = new Map<string, number>();

  constructor(preferences: Preferences) {
    super();
    this.stored = new StoredValue(preferences, "openChat", (chat) => (chat ? readChat(chat) : null));
  }

  /** The user has seen a chat since the page began. */
  get hasDrawn(): boolean {
    return this.drawn.size > 0;
  }

  recall(): ChatTarget | null {
    const [navigation] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    return navigation?.type === "reload" ? this.stored.value : null;
  }

  keep(chat: ChatTarget | null): void {
    this.open = chat && { chatId: chat.chatId, topicId: chat.topicId, title: chat.title };
    this.store();
  }

  /** The user sees its messages. */
  noteDrawn(chatId: number, topicId: number | undefined): void {
    const key = conversationKey(chatId, topicId);
    this.drawn.add(key);
    // They came back to read what is left there.
    if (this.moved.delete(key)) this.notifyListeners();
    this.store();
  }

  /** Whoever has the first one open is in the other one now. */
  noteMoved({ chatId, topicId }: ChatTarget, nextId: number): void {
    this.moved.set(conversationKey(chatId, topicId), nextId);
    this.notifyListeners();
  }

  /** Where the user is who opened this chat. */
  present(chat: ChatTarget): ChatTarget {
    const chatId = this.moved.get(conversationKey(chat.chatId, chat.topicId));
    return chatId === undefined ? chat : { chatId, title: chat.title };
  }

  private store(): void {
    const { open } = this;
    const kept = open && this.drawn.has(conversationKey(open.chatId, open.topicId)) ? open : null;
    if (!sameData(kept, this.stored.value)) this.stored.set(kept).catch(reportError);
  }
}

export const openChatMemory = perAccount((td: TdAccount) => new OpenChatMemory(td.preferences));
