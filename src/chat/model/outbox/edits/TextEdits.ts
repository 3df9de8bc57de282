import type { Message } from "../../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../../base/Broadcast.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import type { ComposedText } from "../../records/TextEntityInput.ts";
import { contents } from "../../sending/contents.ts";
import { wordsOf } from "../../sending/mediaParts.ts";
import { UnfinishedEdits } from "../../writing/UnfinishedEdits.ts";
import type { MovedGroup } from "../movedGroup/MovedGroup.ts";
import { newEntry } from "../newEntry.ts";
import { notSent } from "../notSent.ts";
import type { OutboxList } from "../OutboxList.ts";
import { type EditOutcome, sendEdit } from "./sendEdit.ts";
import type { TextEdit } from "./TextEdit.ts";

/** How an edit goes on. */
interface EditNews {
  readonly messageId: number;
  /** The message as Telegram has it; absent while the edit is on its way, or when it can't be told. */
  readonly message?: Message;
  readonly isRefused?: boolean;
}

/** New words for messages that Telegram has. They go out beside all the rest, in no order. */
export class TextEdits {
  readonly news = new Broadcast<EditNews>();
  private readonly underWay = new WeakSet<TextEdit>();

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
    private readonly movedGroup: MovedGroup,
  ) {}

  /** The new words of a message that Telegram doesn't have yet. */
  textFor(messageId: number): ComposedText | undefined {
    const edit = this.of(messageId);
    return edit && wordsOf(edit.content);
  }

  /** Fails when Telegram refuses: the words are then some that the user didn't finish. */
  async add(edited: Omit<TextEdit, "content">, text: ComposedText): Promise<void> {
    const older = this.of(edited.messageId);
    const known = [...edited.known, ...(older ? [...older.known, wordsOf(older.content).text] : [])];
    const edit = { ...edited, known, content: contents.text(text) };
    this.list.edits = [...this.list.edits.filter((other) => other !== older), edit];
    this.list.changed();
    this.news.add({ messageId: edited.messageId });
    const refusal = await this.send(edit);
    if (refusal) throw refusal.error;
  }

  /** What an earlier run left: nobody waits for an answer any more. */
  resume(): void {
    const { chatId, td } = this;
    for (const edit of this.list.edits)
      void this.send(edit).then((refusal) => {
        if (refusal) notSent(td).add({ chatId, topicId: edit.topicId, error: refusal.error });
      });
  }

  /** A message got another id. */
  rename(oldId: number, id: number): void {
    const edit = this.of(oldId);
    if (edit) edit.messageId = id;
  }

  private of(messageId: number): TextEdit | undefined {
    return this.list.edits.find((edit) => edit.messageId === messageId);
  }

  /** Gives the reason when Telegram refuses. */
  private async send(edit: TextEdit): Promise<EditOutcome["refusal"]> {
    if (this.underWay.has(edit)) return undefined;
    this.underWay.add(edit);
    // Newer words for the same message count alone.
    const isWanted = () => this.list.edits.includes(edit);
    const outcome = await sendEdit(this.td, this.chatId, edit, isWanted);
    if (!outcome) return undefined;
    const { message, refusal } = outcome;
    this.list.edits = this.list.edits.filter((other) => other !== edit);
    if (refusal) this.keepRefused(edit);
    this.list.changed();
    this.news.add({ messageId: edit.messageId, message, isRefused: refusal !== undefined });
    return refusal;
  }

  /** The message has its old words again, and the user finds the new ones when editing it. */
  private keepRefused({ messageId: id, topicId, content }: TextEdit): void {
    const unfinished = new UnfinishedEdits(this.td, this.chatId);
    // The message stayed behind: there is nothing to edit where the words go.
    if (this.movedGroup.next) this.movedGroup.next.take(newEntry(this.td.clock, [{ content }]));
    else if (!unfinished.textFor(id)) unfinished.keep({ id, topicId }, wordsOf(content));
  }
}
