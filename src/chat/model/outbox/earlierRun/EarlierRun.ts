import type { Message } from "../../../../../protocol/generated/td.ts";
import { delay, retryPause } from "../../../../base/timing.ts";
import { maybeDeleted } from "../../../../l10n/refusalText.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { contents } from "../../sending/contents.ts";
import type { Answers } from "../Answers.ts";
import { isDue } from "../isDue.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import type { UnderWay } from "../UnderWay.ts";
import { matchSent, serverIdBefore } from "./matchSent.ts";
import { OwnMessages } from "./OwnMessages.ts";
import { sourcesOf } from "./sourcesOf.ts";

const longestPauseMs = 60_000;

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
    return this.list.entries.some(({ state }) => state === "unsure");
  }

  /** Fails when the library died before. */
  async findOut(): Promise<void> {
    const own = this.own ?? new OwnMessages(this.td, this.chatId);
    const unsure = this.list.entries.filter(({ state }) => state === "unsure");
    for (const entry of unsure) forwardSource(entry);
    const asked = unsure.filter(wasAsked);
    const sources = await sourcesOf(this.td, asked);
    const match = () => matchSent(this.td.clock, asked, sources, own.except(this.list.arrived), own.waited);
    const refusal = asked.length > 0 ? await this.read(own, asked, match) : undefined;
    // From here on nothing may wait: TDLib tells of changes meanwhile.
    const matches = match();
    rename(unsure, matches);
    for (const entry of unsure) this.goOn(entry, matches, own, refusal);
    for (const { id, sending_state } of matches.values()) if (!sending_state) this.list.noteArrived(id);
    this.list.changed();
    for (const [part, message] of matches)
      if (part.id !== undefined) this.underWay.named.add({ part, message });
    own.dispose();
    this.own = undefined;
  }

  /** Goes on until Telegram answers: whoever guesses sends something twice. Gives the reason why it never will. */
  private async read(
    own: OwnMessages,
    asked: readonly OutboxEntry[],
    match: () => Matches,
  ): Promise<TdError | undefined> {
    for (let attempt = 0; ; attempt++) {
      try {
        await this.readOnce(own, asked, match);
        return undefined;
      } catch (error) {
        if (!(error instanceof TdError)) throw error;
        if (!error.isPassing) return error;
        await delay(error.retryAfter * 1000 || (retryPause(attempt) ?? longestPauseMs));
      }
    }
  }

  /** Asks Telegram only for what isn't on the disk. */
  private async readOnce(
    own: OwnMessages,
    asked: readonly OutboxEntry[],
    match: () => Matches,
  ): Promise<void> {
    await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    if (asked.some(({ sendDate }) => sendDate !== undefined)) await own.readScheduled();
    // TDLib keeps what Telegram refused to send later where nobody would see that it never is.
    for (const message of match().values())
      if (message.scheduling_state && hasFailed(message) && (await this.underWay.deleteMessage(message.id)))
        own.forget(message);
    const due = asked.filter((entry) => isDue(entry, this.td.clock));
    if (due.length === 0) return;
    const after = Math.min(...due.map(serverIdBefore));
    const isComplete = await own.readLocal(after);
    // What waits for a line is all known here. Of what arrived, only Telegram may know.
    const found = match();
    const isMissing = asked.some(({ parts }) => parts.some((part) => !found.has(part)));
    if (isMissing && !isComplete) await own.readRemote(after);
  }

  /** Only what nobody has is sent again. */
  private goOn(entry: OutboxEntry, matches: Matches, own: OwnMessages, refusal: TdError | undefined): void {
    const pending: OutboxPart[] = [];
    const failed: OutboxPart[] = [];
    const missing: OutboxPart[] = [];
    for (const part of entry.parts) {
      const message = matches.get(part);
      const isThere = message && !own.wasDeleted(message);
      if (isThere && isPending(message)) pending.push(part);
      else if (isThere && hasFailed(message)) failed.push(part);
      else if (!message && !part.takenBackAt) missing.push(part);
      if (isThere && part.takenBackAt) void this.underWay.deleteMessage(message.id);
    }
    // Telegram has the others: nothing stands for them any more.
    for (const part of entry.parts)
      if (!pending.includes(part) && !failed.includes(part)) part.id = undefined;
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
    entry.parts = missing;
    entry.state = "waiting";
    if (missing.length === 0) {
      this.list.remove(entry);
      this.answers.settle(entry, true);
    } else if (wasAsked(entry) && refusal) {
      // The user decides, and then it is looked for once more.
      entry.mayHaveArrived = true;
      this.answers.refuse(entry, refusal);
    } else if (wasAsked(entry) && own.mayMissAfter(serverIdBefore(entry)))
      this.answers.refuseLate(entry, maybeDeleted);
  }
}

const wasAsked = ({ after }: OutboxEntry) => after !== undefined;

/** TDLib gives the ids of waiting messages anew at each start; answers stay with their messages. */
function rename(entries: readonly OutboxEntry[], matches: Matches): void {
  const ids = new Map<number, number>();
  for (const part of entries.flatMap(({ parts }) => parts)) {
    const id = matches.get(part)?.id;
    if (part.id !== undefined && id !== undefined) ids.set(part.id, id);
    part.id = id;
    part.failedId = undefined;
  }
  for (const entry of entries)
    if (entry.replyTo !== undefined) entry.replyTo = ids.get(entry.replyTo) ?? entry.replyTo;
}

/** A file has another number in each run: its message is sent instead. */
function forwardSource(entry: OutboxEntry): void {
  const [part] = entry.parts;
  if (!part?.source) return;
  const { chatId, messageId } = part.source;
  entry.parts = [{ content: contents.forwarded(chatId, messageId), id: part.id }];
  entry.forwarded = { fromChatId: chatId, sendCopy: true, removeCaption: false };
}

const isPending = ({ sending_state }: Message) => sending_state?.["@type"] === "messageSendingStatePending";

const hasFailed = ({ sending_state }: Message) => sending_state?.["@type"] === "messageSendingStateFailed";
