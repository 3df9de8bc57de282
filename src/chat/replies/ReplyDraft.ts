import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { ChatMemory } from "../model/sending/ChatMemory.ts";

/** By the message that they answer. */
const memory = new ChatMemory<{ readonly [messageId: number]: string }>("unsentReplies");

/** An answer that the user began to write in a thread. */
export class ReplyDraft extends ChangeNotifier {
  private value: string;

  constructor(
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

  /** What wasn't sent after all stands before what was begun meanwhile. */
  giveBack(text: string): void {
    const { text: later } = this;
    this.text = later.trim() === "" ? text : `${text}\n${later}`;
  }
}
