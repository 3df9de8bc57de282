import { Deferred } from "../../../base/Deferred.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { OutboxPart } from "./OutboxEntry.ts";

/** The message that Telegram has now, or why it has none. */
export type Fate = { readonly messageId: number } | { readonly refusal: Error };

/**
 * The one answer to whether something arrived, for whoever sent it. Nobody else may take TDLib's word for it: it gives up
 * on messages that Telegram has.
 */
export class Fates {
  private readonly known = new WeakMap<OutboxPart, Deferred<Fate>>();

  constructor(private readonly td: Pick<TdAccount, "clientId">) {}

  /** Stays open when the library dies: the next run finds out. */
  of(part: OutboxPart): Promise<Fate> {
    return this.deferred(part).promise;
  }

  /** The first word counts: what arrived may be deleted afterwards. */
  settle(part: OutboxPart, fate: Fate): void {
    this.deferred(part).resolve(fate);
  }

  /** `reason` is an error, or Telegram's own words. */
  settleRefused(part: OutboxPart, reason: unknown, code = 400): void {
    // By then another account may be shown, which this is no news for.
    const refusal = reason instanceof Error ? reason : new TdError(code, String(reason), this.td.clientId);
    this.settle(part, { refusal });
  }

  /** Somebody took it back or deleted it. */
  settleDeleted(part: OutboxPart): void {
    this.settleRefused(part, "Message was deleted", 404);
  }

  /** It is sent once more. */
  reopen(part: OutboxPart): void {
    this.known.delete(part);
  }

  private deferred(part: OutboxPart): Deferred<Fate> {
    let fate = this.known.get(part);
    if (!fate) {
      fate = new Deferred();
      this.known.set(part, fate);
    }
    return fate;
  }
}
