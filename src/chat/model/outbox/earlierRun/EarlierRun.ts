import type { Message } from "../../../../../protocol/generated/td.ts";
import { reportError } from "../../../../base/reportError.ts";
import { maybeDeleted } from "../../../../l10n/refusalText.ts";
import { deleteForgotten } from "../../../../platform/deleteForgotten.ts";
import { platform } from "../../../../platform/Platform.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import type { TdError } from "../../../../tdlib/TdError.ts";
import { contents } from "../../sending/contents.ts";
import { localPaths } from "../../sending/localContent.ts";
import { pickedPaths } from "../../sending/mediaParts.ts";
import type { Answers } from "../Answers.ts";
import { fileNotFound } from "../fileNotFound.ts";
import { hasFailed } from "../hasFailed.ts";
import { messagesOf } from "../messagesOf.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import { refusalOf } from "../refusalOf.ts";
import type { UnderWay } from "../UnderWay.ts";
import { findChat } from "./findChat.ts";
import { insist } from "./insist.ts";
import { serverIdBefore } from "./matchSent.ts";
import { OwnMessages } from "./OwnMessages.ts";
import { SentSearch } from "./SentSearch.ts";

/** Everything else that is to go out there waits meanwhile. */
const patienceMs = 60_000;

type Matches = ReadonlyMap<OutboxPart, Message>;

/**
 * Finds out what became of what an earlier run was to send. TDLib can't say what it was asked before it ended, so the
 * user's own messages are looked through. Afterwards each entry goes its way in this run.
 */
export class EarlierRun {
  /** Heard from the start on: what arrives then may be deleted before anybody looks. */
  private own: OwnMessages | undefined;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
    private readonly underWay: UnderWay,
    private readonly answers: Answers,
  ) {
    if (this.isUnsure) this.own = new OwnMessages(td, chatId);
  }

  get isUnsure(): boolean {
    return this.list.entries.some(isUnsure);
  }

  /** Fails when the library died before. */
  async findOut(): Promise<void> {
    const own = this.own ?? new OwnMessages(this.td, this.chatId);
    await findChat(this.td, this.chatId);
    const unsure = this.list.entries.filter(isUnsure);
    for (const entry of unsure) forwardSource(entry);
    const asked = unsure.filter(wasAsked);
    own.ruleOut(this.list.arrived);
    own.ruleOut(this.list.entries.filter((entry) => !asked.includes(entry)).flatMap(messagesOf));
    const refusal = asked.length > 0 ? await this.look(own, asked) : undefined;
    for (const entry of this.leftOf(unsure)) this.sendRest(entry, own, refusal);
    this.list.olderAnswers.clear();
    this.list.changed();
    own.dispose();
    this.own = undefined;
  }

  /** Gives the reason why nobody will tell what became of the rest. */
  private async look(own: OwnMessages, asked: readonly OutboxEntry[]): Promise<TdError | undefined> {
    const search = new SentSearch(this.td, this.chatId, own, patienceMs);
    const unreadable = await insist(() => search.readDisk(asked));
    // The chat shows these already, and for the others there may be no line for hours.
    const inChat = asked.filter(({ sendDate }) => sendDate === undefined);
    this.takeFound(inChat, search.match(inChat, search.isOnDisk), own);
    const missing = this.leftOf(asked);
    if (unreadable || missing.length === 0) return unreadable;
    const refusal = await insist(() => search.askTelegram(missing));
    // What TDLib gave up on may have been found meanwhile.
    own.ruleOut(this.list.arrived);
    this.takeFound(missing, search.match(missing), own);
    return refusal;
  }

  private leftOf(entries: readonly OutboxEntry[]): readonly OutboxEntry[] {
    return entries.filter((entry) => this.list.entries.includes(entry));
  }

  /** What has a message goes its way with that; the rest stays. Nothing may wait here: TDLib tells of changes meanwhile. */
  private takeFound(entries: readonly OutboxEntry[], matches: Matches, own: OwnMessages): void {
    if (matches.size === 0) return;
    this.rename(matches);
    for (const entry of entries) this.divide(entry, matches, own);
    for (const message of matches.values()) {
      own.ruleOut([message.id]);
      if (!message.sending_state) this.list.noteArrived(message.id);
    }
    this.list.changed();
    for (const [part, message] of matches) {
      if (part.id !== undefined) this.underWay.named.add({ part, message });
      const refusal = refusalOf(message);
      // Nobody will tell of its arrival any more.
      if (!message.sending_state) void deleteForgotten(filesOf(part), platform()).catch(reportError);
      if (isOpen(message)) this.underWay.refuse(message, message.id);
      else if (refusal) this.answers.fates.settle(part, { refusal });
    }
  }

  /** TDLib gives the ids of waiting messages anew at each start; answers stay with their messages. */
  private rename(matches: Matches): void {
    const ids = new Map<number, number>();
    for (const [part, { id }] of matches) {
      if (part.id !== undefined) ids.set(part.id, id);
      part.id = id;
      part.failedId = undefined;
    }
    for (const entry of this.list.olderAnswers) {
      const id = ids.get(entry.replyTo!);
      if (id === undefined) continue;
      entry.replyTo = id;
      this.list.olderAnswers.delete(entry);
    }
  }

  private divide(entry: OutboxEntry, matches: Matches, own: OwnMessages): void {
    const pending: OutboxPart[] = [];
    const failed: OutboxPart[] = [];
    for (const part of entry.parts) {
      const message = matches.get(part);
      if (!message) continue;
      const isThere = !own.wasDeleted(message);
      if (isThere && (isPending(message) || isOpen(message))) pending.push(part);
      else if (isThere && hasFailed(message)) failed.push(part);
      // Telegram has it: nothing stands for it any more.
      else part.id = undefined;
      if (isThere && part.takenBackAt) void this.underWay.deleteMessage(message.id);
    }
    for (const part of failed) part.failedId = part.id;
    // Once it fails, it is known by standing behind what it came after: that has another id now, too.
    const after = Math.min(entry.after ?? 0, ...pending.map(({ id = 0 }) => id - 1));
    const others: readonly OutboxEntry[] = [
      { ...entry, state: "failed", parts: failed },
      { ...entry, state: "asked", parts: pending, after },
    ];
    this.list.add(
      others.filter(({ parts }) => parts.length > 0),
      entry,
    );
    entry.parts = entry.parts.filter((part) => !matches.has(part));
    if (entry.parts.length === 0) this.finish(entry);
  }

  private finish(entry: OutboxEntry): void {
    this.list.remove(entry);
    this.answers.settle(entry, true);
  }

  /** Only what nobody has is sent again. */
  private sendRest(entry: OutboxEntry, own: OwnMessages, refusal: TdError | undefined): void {
    entry.parts = entry.parts.filter(({ takenBackAt }) => !takenBackAt);
    for (const part of entry.parts) {
      part.id = undefined;
      part.failedId = undefined;
    }
    if (entry.parts.length === 0) {
      this.finish(entry);
      return;
    }
    entry.state = "waiting";
    if (wasAsked(entry) && refusal) {
      // The user decides, and then it is looked for once more.
      entry.mayHaveArrived = true;
      this.answers.refuse(entry, refusal);
    } else if (wasAsked(entry) && own.mayMissAfter(serverIdBefore(entry)))
      this.answers.refuseLate(entry, maybeDeleted);
  }
}

const filesOf = (part: OutboxPart) => [...localPaths(part.content), ...pickedPaths(part)];

const isUnsure = ({ state }: OutboxEntry) => state === "unsure";

const wasAsked = ({ after }: OutboxEntry) => after !== undefined;

/** A file has another number in each run: its message is sent instead. */
function forwardSource(entry: OutboxEntry): void {
  const [part] = entry.parts;
  if (!part?.source) return;
  const { chatId, messageId } = part.source;
  entry.parts = [{ content: contents.forwarded(chatId, messageId), id: part.id }];
  entry.forwarded = { fromChatId: chatId, sendCopy: true, removeCaption: false };
}

const isPending = ({ sending_state }: Message) => sending_state?.["@type"] === "messageSendingStatePending";

/**
 * TDLib's refusal isn't the end: Telegram may have it, its file may lie elsewhere now, or it would stand among those that
 * still go out on their day.
 */
function isOpen(message: Message): boolean {
  const refusal = refusalOf(message);
  return (
    refusal !== undefined &&
    (refusal.isPassing || refusal.message === fileNotFound || message.scheduling_state !== undefined)
  );
}
