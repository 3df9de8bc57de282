import type * as td from "../../protocol/generated/td.ts";
import type { Chat } from "./Chat.ts";
import type { Chats } from "./Chats.ts";

/** In an open chat most messages are read by then, and never count. */
const openChatDelay = 50;

/**
 * When the program hears how much of a chat is unread: before it hears of a message, in an open chat a moment after it,
 * and after a break once for all messages that came meanwhile.
 */
export class ReadMarks {
  private readonly late = new Set<Chat>();
  /** What was read without a connection: from which message on, and how many. */
  private readonly untold = new Map<Chat, { readonly after: number; readonly count: number }>();
  private isCatchingUp = false;

  constructor(
    private readonly chats: Chats,
    private readonly later: (milliseconds: number, run: () => void) => void,
  ) {}

  /** A message came or was deleted. */
  count(chat: Chat, unread_count: number): void {
    if (!chat.isOpen && !this.isCatchingUp) {
      this.tell(chat, { unread_count });
      return;
    }
    this.chats.change(chat, { unread_count });
    if (!this.isCatchingUp && !this.late.has(chat)) this.later(openChatDelay, () => this.tellLate(chat));
    this.late.add(chat);
  }

  /** What was read is told at once. */
  tell(chat: Chat, change: Partial<td.chat> = {}): void {
    this.late.delete(chat);
    const { last_read_inbox_message_id, unread_count } = { ...chat.record, ...change };
    const read = { chat_id: chat.id, last_read_inbox_message_id, unread_count };
    this.chats.change(chat, change, { "@type": "updateChatReadInbox", ...read });
  }

  tellLate(chat: Chat): void {
    if (this.late.has(chat)) this.tell(chat);
  }

  /** The user has read on, and Telegram can't be told. */
  keepUntold(chat: Chat, { last_read_inbox_message_id, unread_count }: td.chat): void {
    const { after, count } = this.untold.get(chat) ?? { after: last_read_inbox_message_id, count: 0 };
    this.untold.set(chat, { after, count: count + unread_count - chat.record.unread_count });
  }

  /** TDLib asks Telegram how far the chat was read, and forgets what it couldn't tell. */
  forgetUntold(chat: Chat): void {
    const untold = this.untold.get(chat);
    if (!untold) return;
    const unread_count = chat.record.unread_count + untold.count;
    this.chats.change(chat, { last_read_inbox_message_id: untold.after, unread_count });
  }

  forgetLate(): void {
    this.late.clear();
  }

  /** Runs what happened during a break, or a part of it: only with the last one the counts are told. */
  catchUp(run: () => void, isLast: boolean): void {
    this.isCatchingUp = true;
    run();
    if (!isLast) return;
    this.untold.clear();
    this.isCatchingUp = false;
    for (const chat of this.late) this.tell(chat);
  }
}
