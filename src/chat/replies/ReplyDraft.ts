import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { Deferred } from "../../base/Deferred.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { ComposedText } from "../model/records/TextEntityInput.ts";
import { type UnfinishedForm, unfinishedForm } from "../model/writing/UnfinishedForm.ts";

/** An answer that the user writes in a thread, wherever that is open. */
export class ReplyDraft extends ChangeNotifier {
  static readonly of = perAccount(
    (td: TdAccount, chatId: number, messageId: number) =>
      new ReplyDraft(unfinishedForm(td, "comment", { chatId, messageId })),
  );

  private value: string;
  private stored: ComposedText | undefined;
  /** What was sent and no outbox has yet, in its order. */
  leaving: readonly string[] = [];
  private work = Promise.resolve();

  private constructor(private readonly kept: UnfinishedForm<ComposedText>) {
    super();
    this.stored = kept.content;
    this.value = this.stored?.text ?? "";
    kept.addListener(() => {
      if (kept.content || !this.stored) return;
      // The message is gone, and the words went on in its chat.
      this.stored = undefined;
      this.value = "";
      this.notifyListeners();
    });
  }

  /** Somebody sees the words: until the returned function is called they stay here. */
  keepHere(): () => void {
    const left = new Deferred<void>();
    void this.kept.use(() => left.promise);
    return left.resolve;
  }

  get text(): string {
    return this.value;
  }

  set text(text: string) {
    this.value = text;
    this.save();
  }

  /** Takes the words out of the field, which is free for the next ones. They are kept until `hasLeft`. */
  take(): string {
    const text = this.value.trim();
    this.leaving = [...this.leaving, text];
    this.text = "";
    return text;
  }

  hasLeft(text: string): void {
    this.leaving = without(this.leaving, text);
    this.save();
  }

  /** What wasn't sent after all stands before what was begun meanwhile. */
  giveBack(text: string): void {
    this.leaving = without(this.leaving, text);
    this.text = joined([text, this.value]);
  }

  /** One answer leaves after the other, whatever has to be asked before. */
  inTurn(send: () => Promise<void>): Promise<void> {
    const before = this.work;
    this.work = this.kept.use(() => before.then(send));
    return this.work;
  }

  private save(): void {
    const text = joined([...this.leaving, this.value]);
    this.stored = text === "" ? undefined : { text, entities: [] };
    this.kept.keep(this.stored);
    this.notifyListeners();
  }
}

const joined = (texts: readonly string[]) => texts.filter((text) => text.trim() !== "").join("\n");

const without = (texts: readonly string[], text: string) => {
  const left = texts.indexOf(text);
  return texts.filter((_, index) => index !== left);
};
