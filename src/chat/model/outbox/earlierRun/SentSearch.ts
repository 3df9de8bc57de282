import type { Message } from "../../../../../protocol/generated/td.ts";
import { waitOut } from "../../../../base/passedTime.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { isDue } from "../isDue.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import { matchSent, serverIdBefore } from "./matchSent.ts";
import type { OwnMessages } from "./OwnMessages.ts";

const newsPauseMs = 5000;

/** Looks for the messages that became of what an earlier run asked for: on TDLib's disk, then at Telegram. */
export class SentSearch {
  /** The messages that were forwarded, by which their copies are known. */
  private readonly sources = new Map<OutboxPart, Message>();
  /** Whether everything that was sent since is there. */
  isOnDisk = false;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly own: OwnMessages,
    /** How long TDLib may take to hear of what Telegram has: a night, or a tunnel, doesn't count. */
    private patienceMs: number,
  ) {}

  match(entries: readonly OutboxEntry[], areAllKnown = true): ReadonlyMap<OutboxPart, Message> {
    return matchSent(this.td.clock, entries, this.sources, this.own, areAllKnown);
  }

  async readDisk(entries: readonly OutboxEntry[]): Promise<void> {
    await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    await this.findSources(entries, "getMessageLocally");
    this.isOnDisk = await this.own.readLocal(firstAfter(entries));
  }

  /** What waits for a line is all on the disk. Of what arrived, only Telegram may know. Fails when nobody can tell. */
  async askTelegram(entries: readonly OutboxEntry[]): Promise<void> {
    await this.findSources(entries, "getMessage");
    if (entries.some(({ sendDate }) => sendDate !== undefined)) await this.own.readScheduled();
    const missing = this.missingOf(entries);
    if (missing.length === 0) return;
    const after = firstAfter(missing);
    const senders = missing.flatMap(({ sendAs }) => sendAs ?? []);
    if (!this.isOnDisk) await this.own.readRemote(after, senders);
    while (this.missingOf(missing).length > 0 && (await this.own.isBehind(after, senders))) {
      if (this.patienceMs <= 0) throw new TdError(400, "Internal Server Error: no news");
      this.patienceMs -= newsPauseMs;
      await waitOut(newsPauseMs);
    }
  }

  private missingOf(entries: readonly OutboxEntry[]): readonly OutboxEntry[] {
    const found = this.match(entries);
    return entries.filter(
      (entry) => isDue(entry, this.td.clock) && entry.parts.some((part) => !found.has(part)),
    );
  }

  private async findSources(
    entries: readonly OutboxEntry[],
    request: "getMessage" | "getMessageLocally",
  ): Promise<void> {
    for (const part of entries.flatMap(({ parts }) => parts)) {
      if (part.content["@type"] !== "inputMessageForwarded" || this.sources.has(part)) continue;
      const { from_chat_id: chat_id, message_id } = part.content;
      try {
        this.sources.set(part, await this.td.query({ "@type": request, chat_id, message_id }));
      } catch (error) {
        // It is deleted, or not on the disk.
        if (!(error instanceof TdError) || error.isPassing) throw error;
      }
    }
  }
}

/** All of them stand behind this message. */
const firstAfter = (entries: readonly OutboxEntry[]) => Math.min(...entries.map(serverIdBefore));
