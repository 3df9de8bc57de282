import type * as td from "../../protocol/generated/td.ts";
import type { Chat } from "./Chat.ts";
import type { Chats } from "./Chats.ts";

/** What somebody wrote without a line: the library has it, and Telegram still what was there before. */
export class UntoldDrafts {
  private readonly atTelegram = new Map<Chat, td.draftMessage | undefined>();

  constructor(private readonly chats: Chats) {}

  /** The user writes on, and Telegram can't be told. */
  keep(chat: Chat): void {
    if (!this.atTelegram.has(chat)) this.atTelegram.set(chat, chat.record.draft_message);
  }

  /** The library loads a chat anew, before it tells what the user wrote there. */
  forget(chat: Chat): void {
    if (!this.atTelegram.has(chat)) return;
    this.chats.draftChanged(chat, this.atTelegram.get(chat));
    this.atTelegram.delete(chat);
  }

  /** Another device of the user changes what Telegram has. */
  changeElsewhere(chat: Chat, draft: td.draftMessage): void {
    this.atTelegram.delete(chat);
    this.chats.draftChanged(chat, draft);
  }

  /** There is a line. */
  tellAll(): void {
    this.atTelegram.clear();
  }

  /** What other devices of the user see. */
  seenElsewhere(chat: Chat): td.draftMessage | undefined {
    return this.atTelegram.has(chat) ? this.atTelegram.get(chat) : chat.record.draft_message;
  }
}
