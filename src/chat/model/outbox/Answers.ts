import { technicalReason } from "../../../l10n/technicalReason.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { Fates } from "./Fates.ts";
import type { MovedGroup } from "./movedGroup/MovedGroup.ts";
import { notSent } from "./notSent.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";
import type { OutboxList } from "./OutboxList.ts";

/**
 * Told when TDLib refuses an entry at once. True when somebody else keeps what it holds; undefined when the user wasn't
 * told either.
 */
export type TakeRefused = (error: unknown, entry: OutboxEntry) => boolean | undefined;

interface Awaited {
  readonly resolve: (isTaken: boolean) => void;
  readonly takeRefused: TakeRefused;
}

/** Tells whoever sent something what TDLib says to it, then what became of it. What is refused waits for the user. */
export class Answers {
  readonly fates: Fates;
  private readonly awaited = new WeakMap<OutboxEntry, Awaited>();
  private readonly lent = new WeakSet<OutboxEntry>();

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
    private readonly movedGroup: MovedGroup,
  ) {
    this.fates = new Fates(td);
  }

  /** Resolves when TDLib has answered: false when it refused, or when nothing is left to be sent. */
  to(entry: OutboxEntry, takeRefused: TakeRefused = () => undefined): Promise<boolean> {
    for (const part of entry.parts) this.fates.reopen(part);
    return new Promise((resolve) => this.awaited.set(entry, { resolve, takeRefused }));
  }

  /** What Telegram refuses of it goes back to whoever wrote it elsewhere, however late. */
  lend(entry: OutboxEntry): void {
    this.lent.add(entry);
  }

  isLent(entry: OutboxEntry): boolean {
    return this.lent.has(entry);
  }

  settle(entry: OutboxEntry, isTaken: boolean): void {
    this.awaited.get(entry)?.resolve(isTaken);
    this.awaited.delete(entry);
  }

  refuse(entry: OutboxEntry, error: unknown): void {
    const { parts } = entry;
    // Of several messages, TDLib may have taken some.
    entry.parts = entry.parts.filter(({ id, takenBackAt }) => id === undefined && !takenBackAt);
    const isKnown = entry.state === "failed";
    entry.state = "refused";
    entry.reason = technicalReason(error) ?? (error instanceof Error ? error.message : String(error));
    const isTaken =
      entry.parts.length === 0 || this.isLent(entry) || this.awaited.get(entry)?.takeRefused(error, entry);
    const chatId = this.movedGroup.next?.chatId ?? this.chatId;
    if (isTaken === undefined && !isKnown) notSent(this.td).add({ chatId, topicId: entry.topicId, error });
    if (isTaken) this.list.remove(entry);
    else this.movedGroup.moveOn(entry);
    this.list.changed();
    for (const part of parts) this.fates.settleRefused(part, error);
    this.settle(entry, false);
  }

  /** The user has looked elsewhere since: they find it among the newest messages. */
  refuseLate(entry: OutboxEntry, error: unknown): void {
    entry.after = this.list.newest;
    entry.date = this.td.clock.now;
    this.refuse(entry, error);
  }
}
