import type { Message } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import { reportError } from "../../../base/reportError.ts";
import { delay } from "../../../base/timing.ts";
import { missedTime } from "../../../l10n/refusalText.ts";
import { technicalReason } from "../../../l10n/technicalReason.ts";
import type { Account } from "../../../models/Account.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../../tdlib/TdHandlers.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import type { PrepareLocalMedia } from "../ChatModelServices.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { UnfinishedEdits } from "../writing/UnfinishedEdits.ts";
import { AskedParts } from "./AskedParts.ts";
import { contents, type MessageContentInput } from "./contents.ts";
import { deleteReplaced } from "./deleteReplaced.ts";
import { entryAnew } from "./entryAnew.ts";
import { findFailed } from "./findFailed.ts";
import { findSent } from "./findSent.ts";
import { isDue } from "./isDue.ts";
import { isOriginalDeleted } from "./isOriginalDeleted.ts";
import { localPaths } from "./localContent.ts";
import { findEntities, groupsOf, isReady, makeReady, pickedPaths, wordsOf } from "./mediaParts.ts";
import { newEntry } from "./newEntry.ts";
import { notSent } from "./notSent.ts";
import type { EditedMessage, OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import { outboxMemory } from "./outboxMemory.ts";
import { outboxRequest } from "./outboxRequest.ts";
import { type EditOutcome, sendEdit } from "./sendEdit.ts";

/** Longer than TDLib needs to write something down. */
const writingMs = 1000;

/** The account, as far as its outboxes need it. */
export type OutboxOwner = Pick<Account, "prepareLocalMedia" | "td">;

/**
 * Told when TDLib refuses an entry at once. True when somebody else keeps what it holds; undefined when the user wasn't
 * told either.
 */
export type TakeRefused = (error: unknown, entry: OutboxEntry) => boolean | undefined;

interface Waiting {
  readonly resolve: (isTaken: boolean) => void;
  readonly takeRefused: TakeRefused;
}

/** How an edit goes on. */
interface EditNews {
  readonly messageId: number;
  /** The message as Telegram has it; absent while the edit is on its way, or when it can't be told. */
  readonly message?: Message;
  readonly isRefused?: boolean;
}

/**
 * Everything that the user finished in a chat and Telegram doesn't have yet, in its order. It is stored from the moment
 * of the tap, and goes out whether the chat is open or not; after a reload or crash, the next run goes on.
 */
export class ChatOutbox {
  static readonly of = perAccount(
    ({ td, prepareLocalMedia }: OutboxOwner, chatId: number) => new ChatOutbox(td, chatId, prepareLocalMedia),
  );

  readonly changes = new Broadcast<void>();
  /** What TDLib made of a part, which its updates may not have told yet. */
  readonly answers = new Broadcast<{ readonly part: OutboxPart; readonly message: Message }>();
  readonly edits = new Broadcast<EditNews>();
  private list: OutboxEntry[];
  private arrived: readonly number[];
  private readonly asked = new AskedParts((part, messageId) => {
    part.id = messageId;
    if (part.isTakenBack) void this.deleteMessage(messageId);
  });
  /** Those that are to go out, until TDLib has answered. */
  private readonly waiting = new WeakMap<OutboxEntry, Waiting>();
  /** Something is being made ready or found out: what comes after it waits. */
  private isBusy = false;
  /** The chat's newest message; undefined while unknown. */
  private newest: number | undefined;
  private news: Disposable | undefined;
  private successor: ChatOutbox | undefined;
  /** What TDLib keeps as failed messages has to follow there. */
  private mayHaveFailed = false;
  /**
   * What an earlier run left, until it is known what became of it. TDLib gives the ids of waiting messages anew at each
   * start: those in here mean nothing to it, or other messages.
   */
  private readonly left: Set<OutboxEntry>;
  /** Edits that are on their way, beside all the rest. */
  private readonly changing = new WeakSet<OutboxEntry>();
  /** Messages that came to their end while nobody knew whose they are. */
  private readonly ended = new Set<number>();

  private constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly prepare: PrepareLocalMedia | undefined,
  ) {
    const { entries = [], arrived = [] } = outboxMemory.get(td, chatId) ?? {};
    this.list = [...entries];
    this.left = new Set(entries.filter(({ state, edited }) => state !== "refused" && !edited));
    this.arrived = arrived;
    this.follow();
  }

  get clock(): TelegramClock {
    return this.td.clock;
  }

  get entries(): readonly OutboxEntry[] {
    return this.list;
  }

  /**
   * Resolves when TDLib has answered: false when it refused. `newest` is the chat's newest message, if that is known.
   */
  add(entry: OutboxEntry, newest?: number, takeRefused?: TakeRefused): Promise<boolean> {
    this.list.push(entry);
    this.note(newest);
    this.follow();
    const answer = this.send(entry, takeRefused);
    // Otherwise it was stored when TDLib was asked.
    if (entry.state === "waiting") this.save();
    this.changes.add();
    return answer;
  }

  /** Takes in something that was refused before, or waits for an answer: `retry` sends it. */
  keep(entry: OutboxEntry): void {
    this.list.push(entry);
    this.save();
    this.changes.add();
  }

  /** The same for what takes the place of failed messages. Resolves when these are gone. */
  async replace(entry: OutboxEntry): Promise<void> {
    this.keep(entry);
    for (const { replaces } of entry.parts) if (replaces !== undefined) this.finish(replaces);
    await this.deleteReplaced(entry);
  }

  /** False when the library died before: `retry` or the next run goes on. */
  private async deleteReplaced(entry: OutboxEntry): Promise<boolean> {
    await Promise.allSettled(entry.parts.map((part) => deleteReplaced(this.td, this.chatId, part)));
    return !isReplacing(entry);
  }

  retry(entry: OutboxEntry, stars: number, takeRefused?: TakeRefused): Promise<boolean> {
    entry.stars = stars;
    entry.state = "waiting";
    entry.reason = undefined;
    if (isDue(entry, this.clock)) entry.sendDate = undefined;
    const answer = this.send(entry, takeRefused);
    this.save();
    this.changes.add();
    return answer;
  }

  takeBack(part: OutboxPart): void {
    const entry = this.list.find(({ parts }) => parts.includes(part));
    if (!entry) return;
    if (entry.state === "asked") part.isTakenBack = true;
    else {
      this.leave(entry, part);
      if (entry.parts.length === 0) this.settle(entry, false);
      this.deleteFiles([...localPaths(part.content), ...pickedPaths(part)]);
    }
    this.save();
    this.changes.add();
  }

  /** The chat became another one: what was refused here, or will be, waits there. */
  leadTo(successor: ChatOutbox): void {
    this.successor = successor;
    for (const entry of this.list)
      if (entry.state === "refused" && !isReplacing(entry)) this.moveOn(entry, successor);
    this.mayHaveFailed = true;
    this.save();
    this.changes.add();
    this.work();
  }

  private moveOn(entry: OutboxEntry, successor: ChatOutbox): void {
    this.drop(entry);
    successor.keep({ ...entry, replyTo: undefined, after: undefined });
  }

  /** TDLib keeps as failed messages what Telegram refused later: here nobody would look for them any more. */
  private async moveFailed(successor: ChatOutbox): Promise<void> {
    this.mayHaveFailed = false;
    const { td, chatId: chat_id } = this;
    // What is still there would be found and moved once more.
    const move = async (entry: OutboxEntry) => {
      if (!(await this.deleteReplaced(entry))) return;
      this.moveOn(entry, successor);
      this.save();
    };
    for (const entry of this.list.filter(isReplacing)) await move(entry);
    for (const failed of await findFailed(td, chat_id)) {
      const { sending_state, forward_info } = failed[0];
      // Of what the user only passed on, nobody knows the source any more: it would go out as their own words.
      if (sending_state?.["@type"] !== "messageSendingStateFailed" || forward_info) continue;
      const error = TdError.from(sending_state.error);
      let entry: OutboxEntry;
      try {
        entry = { ...entryAnew(this.clock, failed), state: "refused", reason: error.message };
      } catch {
        // Its file is gone.
        continue;
      }
      await this.replace(entry);
      await move(entry);
      notSent(td).add({ chatId: successor.chatId, error });
    }
  }

  /** The part that became this message. */
  partOf(message: Message): OutboxPart | undefined {
    return this.asked.partOf(message);
  }

  /** The new text of a message that Telegram doesn't have yet. */
  newTextOf(messageId: number): ComposedText | undefined {
    const entry = this.editOf(messageId);
    return entry && wordsOf(entry.parts[0]!.content);
  }

  /** Gives a message another text. Fails when Telegram refuses: the text is then one that the user didn't finish. */
  async edit(edited: EditedMessage, text: ComposedText): Promise<void> {
    const older = this.editOf(edited.messageId);
    if (older) this.drop(older);
    const known = [...(edited.known ?? []), ...(older?.edited?.known ?? [])];
    if (older) known.push(wordsOf(older.parts[0]!.content).text);
    const entry = newEntry(this.clock, [{ content: contents.text(text) }], { edited: { ...edited, known } });
    this.keep(entry);
    this.edits.add({ messageId: edited.messageId });
    const refusal = await this.change(entry);
    if (refusal) throw refusal.error;
  }

  /** Whoever made the edit waits for no answer any more. */
  private async changeAfterRestart(entry: OutboxEntry): Promise<void> {
    const refusal = await this.change(entry);
    const { chatId, td } = this;
    if (refusal) notSent(td).add({ chatId, topicId: entry.edited?.topicId, error: refusal.error });
  }

  /** Gives the reason when Telegram refuses. */
  private async change(entry: OutboxEntry): Promise<EditOutcome["refusal"]> {
    const { edited } = entry;
    if (!edited || this.changing.has(entry)) return undefined;
    this.changing.add(entry);
    // A newer text for the same message counts alone.
    const isWanted = () => this.list.includes(entry);
    const outcome = await sendEdit(this.td, this.chatId, entry, edited, isWanted);
    if (!outcome) return undefined;
    const { message, refusal } = outcome;
    this.drop(entry);
    if (refusal) this.keepRefused(entry, edited);
    this.save();
    this.edits.add({ messageId: edited.messageId, message, isRefused: refusal !== undefined });
    return refusal;
  }

  /** The message has its old text again, and the user finds the new one when editing it. */
  private keepRefused(entry: OutboxEntry, { messageId: id, topicId }: EditedMessage): void {
    const unfinished = new UnfinishedEdits(this.td, this.chatId);
    // The message stayed behind.
    if (this.successor) this.moveOn({ ...entry, edited: undefined, state: "refused" }, this.successor);
    else if (!unfinished.textFor(id)) unfinished.keep({ id, topicId }, wordsOf(entry.parts[0]!.content));
  }

  private editOf(messageId: number): OutboxEntry | undefined {
    return this.list.find(({ edited }) => edited?.messageId === messageId);
  }

  /** Goes on with what an earlier run left. The account must be signed in. */
  resume(): void {
    for (const entry of this.left) if (!this.waiting.has(entry)) void this.send(entry);
    for (const entry of this.list) void this.changeAfterRestart(entry);
  }

  private send(entry: OutboxEntry, takeRefused: TakeRefused = () => undefined): Promise<boolean> {
    const answer = new Promise<boolean>((resolve) => this.waiting.set(entry, { resolve, takeRefused }));
    this.work();
    return answer;
  }

  private settle(entry: OutboxEntry, isTaken: boolean): void {
    this.waiting.get(entry)?.resolve(isTaken);
    this.waiting.delete(entry);
  }

  /** Asks TDLib for everything in its order. Stops only when something has to be made ready or found out first. */
  private work(): void {
    while (!this.isBusy) {
      const isUnsure = [...this.left].some((entry) => this.waiting.has(entry));
      const next = this.list.find((entry) => entry.state === "waiting" && this.waiting.has(entry));
      if (isUnsure) this.pause(this.compare());
      // What an earlier run left is found among these messages first.
      else if (this.successor && this.mayHaveFailed && this.left.size === 0)
        this.pause(this.moveFailed(this.successor));
      else if (!next) return;
      else if (this.canAsk(next)) this.ask(next);
      else this.pause(this.makeReady(next));
    }
  }

  private pause(task: Promise<void>): void {
    this.isBusy = true;
    void task.catch(reportError).then(() => {
      this.isBusy = false;
      this.work();
    });
  }

  private canAsk({ isPlain, sendAs, parts }: OutboxEntry): boolean {
    return !isPlain && !sendAs && this.newest !== undefined && parts.every(isReady);
  }

  private async makeReady(entry: OutboxEntry): Promise<void> {
    const spare: string[] = [];
    const parts = [...entry.parts];
    try {
      // One at a time: large pictures take much memory while they are made smaller.
      for (const part of parts) {
        await deleteReplaced(this.td, this.chatId, part);
        const picked = pickedPaths(part);
        await makeReady(part, entry, this.prepare);
        const used = localPaths(part.content);
        spare.push(...picked.filter((path) => !used.includes(path)));
      }
      if (entry.isPlain) {
        for (const part of parts) await findEntities(part, this.td);
        entry.isPlain = undefined;
      }
      if (entry.sendAs) {
        const chosen = { chat_id: this.chatId, message_sender_id: entry.sendAs };
        await this.td.query({ "@type": "setChatMessageSender", ...chosen });
        entry.sendAs = undefined;
      }
      if (this.newest === undefined) {
        const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
        this.note(chat.last_message?.id ?? 0);
      }
      if (this.list.includes(entry)) for (const one of this.split(entry)) this.ask(one);
      else this.settle(entry, false);
    } catch (error) {
      if (await this.isLost()) {
        this.settle(entry, true);
        // Some of its files may be other ones by now.
        this.save();
      } else if (this.list.includes(entry)) this.refuse(entry, error);
    }
    for (const part of parts) if (!entry.parts.includes(part)) spare.push(...localPaths(part.content));
    // Copies of private pictures that nobody will send.
    this.deleteFiles(spare);
  }

  /** When the host dies, files may fail before TDLib does. */
  private isLost(): Promise<boolean> {
    return this.td.query({ "@type": "getChat", chat_id: this.chatId }).then(
      () => false,
      (error) => error instanceof TdLostError,
    );
  }

  /** A file may have turned out to be of a kind that goes into no album with the others. */
  private split(entry: OutboxEntry): readonly OutboxEntry[] {
    if (entry.forwarded) return [entry];
    const [first = entry.parts, ...rest] = groupsOf(entry.parts, ({ content }) => content["@type"]);
    if (rest.length === 0) return [entry];
    entry.parts = [...first];
    const others = rest.map((parts) => ({ ...entry, parts: [...parts], replyTo: undefined }));
    this.list.splice(this.list.indexOf(entry) + 1, 0, ...others);
    return [entry, ...others];
  }

  private ask(entry: OutboxEntry): void {
    entry.state = "asked";
    entry.after = this.newest;
    this.save();
    this.askToSend(entry).then(
      () => this.settle(entry, true),
      (error) => {
        // Nobody knows whether it was in time: the next run finds out.
        if (error instanceof TdLostError) this.settle(entry, true);
        else this.refuse(entry, error);
      },
    );
  }

  private async askToSend(entry: OutboxEntry): Promise<void> {
    const { parts, forwarded } = entry;
    const sendingId = this.asked.add(parts);
    try {
      const answer = await outboxRequest(this.td, this.chatId, entry, sendingId);
      const messages: readonly (Message | null)[] =
        answer["@type"] === "message" ? [answer] : answer.messages;
      for (const message of messages)
        if (message) {
          const part = this.partOf(message);
          if (part) this.answers.add({ part, message });
        }
      // In the place of a message that it didn't forward, TDLib answers with nothing.
      const missing = parts.filter((_, index) => messages[index] === null);
      if (forwarded && missing.length > 0) {
        // The others were named in their order, as if none was missing.
        for (const [index, part] of parts.entries()) part.id = messages[index]?.id;
        await this.leaveOutDeleted(entry, missing);
      }
    } finally {
      this.asked.remove(sendingId);
    }
  }

  /** Fails when a message that wasn't forwarded still exists. */
  private async leaveOutDeleted(entry: OutboxEntry, missing: readonly OutboxPart[]): Promise<void> {
    for (const { content } of missing)
      if (await isThere(this.td, content)) throw new TdError(400, "Message can't be forwarded");
    for (const part of missing) this.leave(entry, part);
    this.save();
  }

  private refuse(entry: OutboxEntry, error: unknown): void {
    // Of several messages, TDLib may have taken some.
    entry.parts = entry.parts.filter(({ id, isTakenBack }) => id === undefined && !isTakenBack);
    entry.state = "refused";
    entry.reason = technicalReason(error) ?? (error instanceof Error ? error.message : String(error));
    const isTaken = entry.parts.length === 0 || this.waiting.get(entry)?.takeRefused(error, entry);
    if (isTaken === undefined) notSent(this.td).add({ chatId: this.chatId, topicId: entry.topicId, error });
    if (isTaken) this.drop(entry);
    else if (this.successor) this.moveOn(entry, this.successor);
    this.save();
    this.changes.add();
    this.settle(entry, false);
  }

  /** Its message has arrived or failed in TDLib's own hands, and has another id now; or it is deleted. */
  private finish(messageId: number, finalId?: number): OutboxPart | undefined {
    const { entry, part } = this.find(messageId);
    if (!entry || !part) return undefined;
    if (entry.sendDate === undefined && finalId !== undefined)
      for (const later of this.list.slice(this.list.indexOf(entry) + 1))
        if (later.state === "refused") later.after = Math.max(later.after ?? 0, finalId);
    this.leave(entry, part);
    this.refuseScheduled(entry);
    const isMoreUnderWay = this.list.some(({ state }) => state === "asked");
    // TDLib gives the id of a deleted message to another one in its next run.
    const arrived = finalId === undefined ? this.arrived : [...this.arrived, finalId];
    this.arrived = isMoreUnderWay ? arrived : [];
    this.save();
    this.changes.add();
    return part;
  }

  /** TDLib tells it before it is written down: until then only the outbox has the message for certain. */
  private async finishFailed(
    failedId: number,
    oldId: number,
    error: Pick<TdError, "message">,
  ): Promise<void> {
    const { part } = this.find(oldId);
    if (!part) return;
    part.failedId = failedId;
    this.save();
    if (isOriginalDeleted(part, error)) void this.deleteMessage(failedId);
    await delay(writingMs);
    this.finish(failedId, failedId);
  }

  /** What a message that came to its end was made of. */
  private find(messageId: number): { readonly entry?: OutboxEntry; readonly part?: OutboxPart } {
    for (const entry of this.present) {
      const part = entry.parts.find(({ id, failedId }) => id === messageId || failedId === messageId);
      if (part) return { entry, part };
    }
    this.ended.add(messageId);
    return {};
  }

  /** TDLib keeps it among what is to be sent later, where nobody would see that it never is. */
  private async takeFromSchedule(failedId: number, oldId: number, { message }: TdError): Promise<void> {
    const { entry, part } = this.find(oldId);
    if (!entry || !part) return;
    // If the library dies before it is gone, the next run finds it there, and sends it again.
    if (!(await this.deleteMessage(failedId))) return;
    part.id = undefined;
    entry.reason = message;
    this.refuseScheduled(entry);
  }

  /** Once Telegram has answered for the whole album, what it refused stands among the newest messages. */
  private refuseScheduled(entry: OutboxEntry): void {
    const { state, reason, parts } = entry;
    if (state === "asked" && reason !== undefined && parts.every(({ id }) => id === undefined))
      this.refuseHere(entry, reason);
  }

  /** Answers and edits stay with their messages. */
  private rename(ids: ReadonlyMap<number, number>, entries: Iterable<OutboxEntry> = this.present): void {
    for (const entry of entries) {
      const { edited, replyTo } = entry;
      if (replyTo !== undefined) entry.replyTo = ids.get(replyTo) ?? replyTo;
      if (edited) edited.messageId = ids.get(edited.messageId) ?? edited.messageId;
    }
  }

  /** Those whose ids TDLib knows. */
  private get present(): readonly OutboxEntry[] {
    return this.list.filter((entry) => !this.left.has(entry));
  }

  private leave(entry: OutboxEntry, part: OutboxPart): void {
    entry.parts = entry.parts.filter((other) => other !== part);
    if (entry.parts.length === 0) this.drop(entry);
  }

  private drop(entry: OutboxEntry): void {
    this.list = this.list.filter((other) => other !== entry);
    this.left.delete(entry);
  }

  /** Finds out what of an earlier run's things has to be sent again. */
  private async compare(): Promise<void> {
    const left = [...this.left];
    const asked = left.filter(({ state }) => state === "asked");
    for (const entry of left) forwardSource(entry);
    try {
      const sent = await this.findSent(asked);
      this.takeOver(asked, sent);
      for (const entry of asked) {
        // Telegram may still refuse them, and until then nothing else can be taken for them.
        if (entry.parts.every((part) => !part.isTakenBack && isPending(sent.get(part)))) continue;
        for (const part of [...entry.parts]) {
          const message = sent.get(part);
          const isRefused = message?.scheduling_state && hasFailed(message);
          part.id = undefined;
          // Whatever ends before it is gone leaves it to the next run.
          const mustGo = message && (part.isTakenBack || isRefused);
          if (mustGo && !(await this.deleteMessage(message.id))) return;
          if ((message && !isRefused) || part.isTakenBack) this.leave(entry, part);
        }
        entry.state = "waiting";
      }
      const arrived = [...sent.values()].filter((message) => !isPending(message));
      this.arrived = asked.some(({ state }) => state === "asked")
        ? [...this.arrived, ...arrived.map(({ id }) => id)]
        : [];
      for (const entry of left) {
        const isLate = entry.state === "waiting" && entry.sendDate !== undefined && isDue(entry, this.clock);
        if (isLate && this.list.includes(entry)) await this.refuseLate(entry);
      }
    } catch (error) {
      this.left.clear();
      if (error instanceof TdLostError) return;
      for (const entry of asked) {
        for (const part of entry.parts) part.id = undefined;
        this.refuse(entry, error);
      }
    }
    this.save();
    this.changes.add();
  }

  /** What comes to its end while it is being found isn't what was found any more. */
  private async findSent(asked: readonly OutboxEntry[]): Promise<ReadonlyMap<OutboxPart, Message>> {
    for (;;) {
      this.ended.clear();
      const sent = await findSent(this.td, this.chatId, asked, this.arrived);
      if (![...sent.values()].some(({ id }) => this.ended.has(id))) return sent;
    }
  }

  /** From here on they belong to this run, with the ids that TDLib gives their messages now. */
  private takeOver(asked: readonly OutboxEntry[], sent: ReadonlyMap<OutboxPart, Message>): void {
    const ids = new Map<number, number>();
    for (const part of asked.flatMap(({ parts }) => parts)) {
      const id = sent.get(part)?.id;
      if (part.id !== undefined && id !== undefined) ids.set(part.id, id);
      part.id = id;
      part.failedId = undefined;
    }
    // So has what they came after. Once they fail, they are known by standing behind it.
    for (const entry of asked)
      for (const part of entry.parts)
        if (part.id !== undefined && isPending(sent.get(part)))
          entry.after = Math.min(entry.after ?? 0, part.id - 1);
    this.rename(ids, this.left);
    this.left.clear();
    for (const [part, message] of sent) if (isPending(message)) this.answers.add({ part, message });
  }

  /** Nobody knows whether it still makes sense: the user finds it among the newest messages. */
  private async refuseLate(entry: OutboxEntry): Promise<void> {
    const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    this.note(chat.last_message?.id ?? 0);
    this.refuseHere(entry, missedTime);
  }

  private refuseHere(entry: OutboxEntry, error: unknown): void {
    entry.after = this.newest;
    entry.date = this.clock.now;
    this.refuse(entry, error);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => {
      if (message.chat_id !== this.chatId) return;
      this.partOf(message);
      if (!message.scheduling_state) this.note(message.id);
    },
    updateMessageSendSucceeded: ({ message, old_message_id }) => {
      if (message.chat_id !== this.chatId) return;
      if (!message.scheduling_state) this.note(message.id);
      this.rename(new Map([[old_message_id, message.id]]));
      if (this.finish(old_message_id, message.id)?.isTakenBack) void this.deleteMessage(message.id);
    },
    updateMessageSendFailed: ({ message, old_message_id, error }) => {
      if (message.chat_id !== this.chatId) return;
      if (message.scheduling_state)
        void this.takeFromSchedule(message.id, old_message_id, TdError.from(error));
      else {
        this.note(message.id);
        void this.finishFailed(message.id, old_message_id, error);
        this.mayHaveFailed = true;
        if (this.successor) this.work();
      }
    },
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      if (chat_id === this.chatId && !from_cache) for (const id of message_ids) this.finish(id);
    },
  };

  /** Hears TDLib only while there is something to hear of. */
  private follow(): void {
    if (this.list.length === 0) {
      this.news?.dispose();
      this.news = undefined;
      this.newest = undefined;
      this.ended.clear();
    } else this.news ??= this.td.updates.listen((update) => handle(this.handlers, update));
  }

  private note(newest: number | undefined): void {
    if (newest !== undefined) this.newest = Math.max(this.newest ?? 0, newest);
  }

  private save(): void {
    const { list: entries, arrived } = this;
    outboxMemory.set(this.td, this.chatId, entries.length > 0 ? { entries, arrived } : undefined);
    this.follow();
  }

  /** False when the library died before it answered. */
  private deleteMessage(id: number): Promise<boolean> {
    const deletion = { chat_id: this.chatId, message_ids: [id], revoke: true };
    return this.td.query({ "@type": "deleteMessages", ...deletion }).then(
      () => true,
      (error) => !(error instanceof TdLostError),
    );
  }

  /** Unless something else that waits needs them. */
  private deleteFiles(paths: readonly string[]): void {
    const used = this.list.flatMap(({ parts }) =>
      parts.flatMap((part) => [...localPaths(part.content), ...pickedPaths(part)]),
    );
    for (const path of new Set(paths))
      if (!used.includes(path)) void deleteTemporary(path).catch(reportError);
  }
}

/** Failed messages whose place it takes may still be there. */
const isReplacing = ({ parts }: OutboxEntry) => parts.some(({ replaces }) => replaces !== undefined);

/** Whether the message that is to be forwarded still exists. */
async function isThere(td: TdAccount, content: MessageContentInput): Promise<boolean> {
  if (content["@type"] !== "inputMessageForwarded") return false;
  const { from_chat_id: chat_id, message_id } = content;
  try {
    await td.query({ "@type": "getMessage", chat_id, message_id });
    return true;
  } catch (error) {
    if (error instanceof TdLostError) throw error;
    return false;
  }
}

/** A file has another number in each run: its message is sent instead. */
function forwardSource(entry: OutboxEntry): void {
  const [part] = entry.parts;
  if (!part?.source) return;
  const { chatId, messageId } = part.source;
  entry.parts = [{ content: contents.forwarded(chatId, messageId), id: part.id }];
  entry.forwarded = { fromChatId: chatId, sendCopy: true, removeCaption: false };
}

const isPending = (message: Message | undefined) =>
  message?.sending_state?.["@type"] === "messageSendingStatePending";

const hasFailed = ({ sending_state }: Message) => sending_state?.["@type"] === "messageSendingStateFailed";
