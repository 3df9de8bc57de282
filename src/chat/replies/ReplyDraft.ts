import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { Deferred } from "../../base/Deferred.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { AnsweredComment, CommentContent } from "../model/writing/FormContents.ts";
import { Turns } from "../model/writing/Turns.ts";
import { type UnfinishedForm, unfinishedForm } from "../model/writing/UnfinishedForm.ts";

/** What goes out together. */
export interface Reply {
  readonly text: string;
  readonly answered?: AnsweredComment;
}

/** An answer that the user writes in a thread, wherever that is open. */
export class ReplyDraft extends ChangeNotifier {
  static readonly of = perAccount(
    (td: TdAccount, chatId: number, messageId: number) =>
      new ReplyDraft(unfinishedForm(td, "comment", { chatId, messageId })),
  );

  private value: string;
  private comment: AnsweredComment | undefined;
  private stored: CommentContent | undefined;
  /** What was sent and no outbox has yet, in its order. */
  leaving: readonly Reply[] = [];
  private work = Promise.resolve();
  private readonly turns = new Turns();

  private constructor(private readonly kept: UnfinishedForm<CommentContent>) {
    super();
    this.stored = kept.content;
    this.value = this.stored?.text ?? "";
    this.comment = this.stored?.answered;
    kept.addListener(() => {
      if (kept.content || !this.stored) return;
      // The message is gone, and the words went on in its chat.
      this.stored = undefined;
      this.value = "";
      this.comment = undefined;
      this.notifyListeners();
    });
  }

  /** Somebody sees the words: until the returned function is called they stay here. */
  keepHere(): () => void {
    const left = new Deferred<void>();
    void this.kept.use(() => left.promise);
    return left.resolve;
  }

  /** An input method is at work on the words: what comes back waits for the returned function. */
  hold(): () => void {
    return this.turns.hold();
  }

  get text(): string {
    return this.value;
  }

  set text(text: string) {
    this.value = text;
    this.save();
  }

  /** The comment that the words answer, if it isn't what the thread is about. */
  get answered(): AnsweredComment | undefined {
    return this.comment;
  }

  set answered(comment: AnsweredComment | undefined) {
    this.comment = comment && { id: comment.id, senderId: comment.senderId };
    this.save();
  }

  /** Takes the words out of the field, which is free for the next ones. They are kept until `hasLeft`. */
  take(): Reply {
    const reply = { text: this.value.trim(), answered: this.comment };
    this.leaving = [...this.leaving, reply];
    this.comment = undefined;
    this.text = "";
    return reply;
  }

  hasLeft(reply: Reply): void {
    this.leaving = this.leaving.filter((other) => other !== reply);
    this.save();
  }

  /** What wasn't sent after all stands before what was begun meanwhile. */
  giveBack(reply: Reply): void {
    this.turns.take(() => {
      this.leaving = this.leaving.filter((other) => other !== reply);
      this.comment ??= reply.answered;
      this.text = joined([reply.text, this.value]);
    });
  }

  /** One answer leaves after the other, whatever has to be asked before. */
  inTurn(send: () => Promise<void>): Promise<void> {
    const before = this.work;
    this.work = this.kept.use(() => before.then(send));
    return this.work;
  }

  private save(): void {
    const text = joined([...this.leaving.map((reply) => reply.text), this.value]);
    const answered = this.comment ?? this.leaving.findLast((reply) => reply.answered)?.answered;
    this.stored = text === "" ? undefined : { text, entities: [], answered };
    this.kept.keep(this.stored);
    this.notifyListeners();
  }
}

const joined = (texts: readonly string[]) => texts.filter((text) => text.trim() !== "").join("\n");
