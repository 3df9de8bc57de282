import type { Message, MessageSender } from "../../../../protocol/generated/td.ts";
import type { BroadcastView } from "../../../base/Broadcast.ts";
import { nextOf } from "../../../base/nextOf.ts";
import type { Account } from "../../../models/Account.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import type { PrepareLocalMedia } from "../ChatModelServices.ts";
import { localPaths } from "../sending/localContent.ts";
import { pickedPaths, wordsOf } from "../sending/mediaParts.ts";
import { Answers, type TakeRefused } from "./Answers.ts";
import { deleteReplaced } from "./deleteReplaced.ts";
import { deleteSpareFiles } from "./deleteSpareFiles.ts";
import { EarlierRun } from "./earlierRun/EarlierRun.ts";
import { TextEdits } from "./edits/TextEdits.ts";
import type { Fate } from "./Fates.ts";
import { isDue } from "./isDue.ts";
import { MovedGroup } from "./movedGroup/MovedGroup.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import { OutboxList } from "./OutboxList.ts";
import { SendingOrder } from "./SendingOrder.ts";
import { Speaker } from "./Speaker.ts";
import { topicDeleted } from "./topicDeleted.ts";
import { UnderWay } from "./UnderWay.ts";

export type { TakeRefused } from "./Answers.ts";

/** The account, as far as its outboxes need it. */
export type OutboxOwner = Pick<Account, "prepareLocalMedia" | "td">;

/**
 * Everything that the user finished in a chat and Telegram doesn't have yet, in its order. It is stored from the moment
 * of the tap, and goes out whether the chat is open or not; after a reload or crash, the next run goes on.
 *
 * This is its door. Each part behind it has one job: the fields below name them, in the order in which they build on each
 * other.
 */
export class ChatOutbox {
  static readonly of = perAccount(
    ({ td, prepareLocalMedia }: OutboxOwner, chatId: number) => new ChatOutbox(td, chatId, prepareLocalMedia),
  );

  readonly edits: TextEdits;
  private readonly list: OutboxList;
  private readonly movedGroup: MovedGroup;
  private readonly answers: Answers;
  private readonly underWay: UnderWay;
  private readonly speaker: Speaker;
  private shown: MessageSender | undefined;
  private readonly order: SendingOrder;

  private constructor(
    private readonly td: TdAccount,
    readonly chatId: number,
    prepare: PrepareLocalMedia | undefined,
  ) {
    this.list = new OutboxList(td, chatId);
    this.movedGroup = new MovedGroup(td, chatId, this.list);
    this.edits = new TextEdits(td, chatId, this.list, this.movedGroup);
    this.answers = new Answers(td, chatId, this.list, this.movedGroup);
    this.underWay = new UnderWay(td, chatId, this.list, this.edits, this.answers, this.movedGroup, () =>
      this.order.goOn(),
    );
    this.speaker = new Speaker(td, chatId);
    this.order = new SendingOrder(td, chatId, this.list, prepare, {
      answers: this.answers,
      earlierRun: new EarlierRun(td, chatId, this.list, this.underWay, this.answers),
      movedGroup: this.movedGroup,
      speaker: this.speaker,
      underWay: this.underWay,
    });
  }

  get clock(): TelegramClock {
    return this.td.clock;
  }

  get entries(): readonly OutboxEntry[] {
    return this.list.entries;
  }

  get changes(): BroadcastView<void> {
    return this.list.changes;
  }

  /** What TDLib made of a part, which its updates may not have told yet. */
  get named(): BroadcastView<{ readonly part: OutboxPart; readonly message: Message }> {
    return this.underWay.named;
  }

  /** The part that became this message. */
  partOf(message: Message): OutboxPart | undefined {
    return this.underWay.asked.partOf(message);
  }

  /** What TDLib knows as this message, if it isn't at Telegram yet. */
  partWithId(messageId: number): OutboxPart | undefined {
    return this.underWay.find(messageId).part;
  }

  /** Whether something with these words goes out by itself. */
  isSending(words: string): boolean {
    return this.entries.some(
      ({ state, parts }) =>
        state !== "failed" &&
        state !== "refused" &&
        parts.some(({ content }) => wordsOf(content).text === words),
    );
  }

  /** Resolves once Telegram has what was sent with this part, or never will. */
  fateOf(part: OutboxPart): Promise<Fate> {
    return this.answers.fates.of(part);
  }

  /** Whether Telegram has what TDLib made a failed message of. If so, that doesn't stay. */
  async hasArrived(failed: Message, oldId: number): Promise<boolean> {
    // It may be what is being looked for.
    while (this.entries.some(({ state }) => state === "unsure")) await nextOf(this.changes);
    const part = this.partWithId(oldId) ?? this.partWithId(failed.id);
    return part ? "messageId" in (await this.fateOf(part)) : this.underWay.deleteSpare(failed);
  }

  /**
   * Sends something. Resolves when TDLib has answered: false when it refused. `newest` is the chat's newest message, if
   * that is known.
   */
  add(entry: OutboxEntry, newest?: number, takeRefused?: TakeRefused): Promise<boolean> {
    this.list.noteNewest(newest);
    entry.sendAs ??= this.shown;
    this.list.add([entry]);
    return this.send(entry, takeRefused);
  }

  /** As `add`, for what is written elsewhere: whatever is refused of it is gone from here once `fateOf` says so. */
  lend(entry: OutboxEntry): Promise<boolean> {
    this.answers.lend(entry);
    return this.add(entry);
  }

  /** Keeps something until the user has answered a question: then `retry` sends it. */
  addHeld(entry: OutboxEntry): void {
    entry.state = "held";
    entry.sendAs ??= this.shown;
    this.list.add([entry]);
    this.list.changed();
  }

  /** Takes in what was refused elsewhere. */
  take(entry: OutboxEntry): void {
    entry.state = "refused";
    this.list.add([entry]);
    this.list.changed();
  }

  /** Holds something in the place of failed messages. Resolves when these are gone. */
  async replace(entry: OutboxEntry): Promise<void> {
    const replaced = entry.parts.flatMap(({ replaces }) => replaces ?? []);
    const doubts = replaced.flatMap((id) => this.underWay.doubtSince(id) ?? []);
    if (doubts.length > 0) {
      entry.after = Math.min(...doubts);
      entry.mayHaveArrived = true;
    }
    this.addHeld(entry);
    for (const id of replaced) this.underWay.finish(id);
    await Promise.allSettled(entry.parts.map((part) => deleteReplaced(this.td, this.chatId, part)));
  }

  /** Sends what was refused or held. Resolves as `add` does. */
  retry(entry: OutboxEntry, stars: number, takeRefused?: TakeRefused): Promise<boolean> {
    entry.stars = stars;
    if (isDue(entry, this.clock)) entry.sendDate = undefined;
    if (!entry.mayHaveArrived) entry.after = undefined;
    if (entry.reason === topicDeleted) entry.topicId = undefined;
    entry.state = entry.mayHaveArrived ? "unsure" : "waiting";
    entry.mayHaveArrived = undefined;
    entry.reason = undefined;
    return this.send(entry, takeRefused);
  }

  /** As whom the user sees themselves speak here, where they have a choice and any field is open. */
  get shownSender(): MessageSender | undefined {
    return this.shown;
  }

  showSender(sender: MessageSender | undefined): void {
    this.shown = sender;
    // Otherwise the first message finds out.
    if (sender) this.speaker.listen().catch(() => {});
  }

  /** As whom the user wants to post next, as long as TDLib doesn't know it. */
  get chosenSender(): MessageSender | undefined {
    return this.speaker.chosen;
  }

  /** What was sent until now still goes out as whoever was chosen then. Fails when Telegram refuses. */
  chooseSender(sender: MessageSender): Promise<void> {
    const told = this.speaker.choose(sender);
    this.order.goOn();
    return told;
  }

  private send(entry: OutboxEntry, takeRefused?: TakeRefused): Promise<boolean> {
    const answer = this.answers.to(entry, takeRefused);
    this.list.changed();
    this.order.goOn();
    return answer;
  }

  takeBack(part: OutboxPart): void {
    const entry = this.entries.find(({ parts }) => parts.includes(part));
    if (!entry) return;
    if (this.order.mayBeAtLibrary(entry)) part.takenBackAt = this.clock.now;
    else {
      this.list.removePart(entry, part);
      this.answers.fates.settleDeleted(part);
      if (entry.parts.length === 0) this.answers.settle(entry, false);
      void deleteSpareFiles([...localPaths(part.content), ...pickedPaths(part)], this.list);
    }
    this.list.changed();
  }

  /** The chat became another one: what was refused here, or will be, waits there. */
  leadTo(successor: ChatOutbox): void {
    this.movedGroup.leadTo(successor);
    this.order.goOn();
  }

  /** Goes on with what an earlier run left. The account must be signed in. */
  resume(): void {
    this.edits.resume();
    void this.underWay.checkFailed();
    this.order.goOn();
  }
}
