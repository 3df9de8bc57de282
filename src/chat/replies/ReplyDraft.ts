import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { ChatMemory } from "../model/sending/ChatMemory.ts";

/** By the message that they answer. */
const memory = new ChatMemory<{ readonly [messageId: number]: string }>("unsentReplies");

/** An answer that the user writes in a thread, wherever that is open. */
export class ReplyDraft extends ChangeNotifier {
  static readonly of = perAccount(
    (td: TdAccount, chatId: number, messageId: number) => new ReplyDraft(td, chatId, messageId),
  );

  /** It is about to leave. */
  isSending = false;
  private value: string;

  private constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly messageId: number,
  ) {
    super();
    this.value = memory.get(td, chatId)?.[messageId] ?? "";
  }

  get text(): string {
    return this.value;
  }

  set text(text: string) {
    this.value = text;
    const { [this.messageId]: _, ...others } = memory.get(this.td, this.chatId) ?? {};
    const all = text.trim() === "" ? others : { ...others, [this.messageId]: text };
    memory.set(this.td, this.chatId, Object.keys(all).length > 0 ? all : undefined);
    this.notifyListeners();
  }

  /** Lets nobody send it twice meanwhile. */
  async whileSending(send: () => Promise<void>): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    this.notifyListeners();
    try {
      await send();
    } finally {
      this.isSending = false;
      this.notifyListeners();
    }
  }

  /** What wasn't sent after all stands before what was begun meanwhile. */
  giveBack(text: string): void {
    const { text: later } = this;
    this.text = later.trim() === "" ? text : `${text}\n${later}`;
  }
}
