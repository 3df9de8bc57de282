import { ChatMemory } from "../model/sending/ChatMemory.ts";

/** By the message that they answer. */
const memory = new ChatMemory<{ readonly [messageId: number]: string }>("unsentReplies");

/** An answer that the user began to write in a thread. */
export class ReplyDraft {
  constructor(
    private readonly userId: number,
    private readonly chatId: number,
    private readonly messageId: number,
  ) {}

  get text(): string {
    return memory.get(this.userId, this.chatId)?.[this.messageId] ?? "";
  }

  set text(text: string) {
    const { [this.messageId]: _, ...others } = memory.get(this.userId, this.chatId) ?? {};
    const all = text.trim() === "" ? others : { ...others, [this.messageId]: text };
    memory.set(this.userId, this.chatId, Object.keys(all).length > 0 ? all : undefined);
  }
}
