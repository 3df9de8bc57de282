import type * as td from "../../protocol/generated/td.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/** How long after the last missed message no more are expected. */
const patience = 1500;

/**
 * What was written to an account while it had no connection, as after a night. TDLib tells all of it first, and only
 * then how far each chat was read on other devices; channels follow one after the other. So it waits until no more comes.
 */
export class MissedMessages {
  private waiting: td.message[] = [];
  private isConnected = true;
  /** When the connection came back, as Telegram dates messages. */
  private backSince = 0;
  /** How many of this break the user was told of. */
  private told = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly account: Pick<TdAccount, "clock" | "resources" | "updates">,
    /** Gets them in their order, with how many the user was told of before; resolves with how many more it were. */
    private readonly tell: (messages: readonly td.message[], told: number) => Promise<number>,
  ) {
    account.updates.listen((update) => {
      if (update["@type"] === "updateConnectionState")
        this.follow(update.state["@type"] === "connectionStateReady");
    });
    account.resources.addCallback(() => clearTimeout(this.timer));
  }

  /** Keeps the message for later; false when it was written just now. */
  take(message: td.message): boolean {
    if (message.date > this.backSince) return false;
    this.waiting.push(message);
    this.tellSoon();
    return true;
  }

  private follow(isConnected: boolean): void {
    this.isConnected = isConnected;
    this.backSince = isConnected ? this.account.clock.now : Number.POSITIVE_INFINITY;
    if (!isConnected) this.told = 0;
    this.tellSoon();
  }

  private tellSoon(): void {
    clearTimeout(this.timer);
    if (!this.isConnected || this.waiting.length === 0) return;
    this.timer = setTimeout(async () => {
      const messages = this.waiting.sort((a, b) => a.date - b.date);
      this.waiting = [];
      this.told += await this.tell(messages, this.told);
    }, patience);
  }
}
