import type { ConnectionState } from "../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../base/Broadcast.ts";
import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import { reportError } from "../base/reportError.ts";
import type { PreferenceScope } from "../platform/PreferenceScope.ts";
import { hasLine } from "./connection/hasLine.ts";
import { OwnReads } from "./reads/OwnReads.ts";
import { SkippedMessages } from "./SkippedMessages.ts";
import type { TdClient } from "./TdClient.ts";
import { TdError } from "./TdError.ts";
import { TdLostError } from "./TdLostError.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "./TdObject.ts";
import type { TdUpdate } from "./TdUpdate.ts";
import { TelegramClock } from "./TelegramClock.ts";

/**
 * One account's own road to TDLib, whichever account is active. It lives as long as the account's client, and
 * releases `resources` when that is given up.
 */
export class TdAccount implements Disposable {
  readonly resources = new DisposableStore();
  private readonly heard = new Broadcast<TdUpdate>();
  readonly clock = new TelegramClock(this);
  readonly reads = new OwnReads(this);
  private readonly skipped = new SkippedMessages();
  private lastConnection: ConnectionState["@type"] | undefined;
  /** Grows whenever the connection comes or goes. */
  connectionNews = 0;

  constructor(
    private readonly client: Pick<TdClient, "execute" | "queryTo" | "shownAccount" | "tellLocally">,
    /** 0 for the empty account. */
    readonly clientId: number,
    readonly slot: number,
    /** What the program remembers for this account alone. It goes when the account is logged out or removed. */
    readonly preferences: PreferenceScope,
  ) {}

  /** It is the one that the user sees. */
  get isActive(): boolean {
    return this.client.shownAccount === this;
  }

  /** Fails with `TdError` when TDLib refuses. No time limit of its own. */
  async query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K>> {
    return this.reads.correctAnswer(await this.client.queryTo(request, this.clientId));
  }

  /** The answer, or undefined when TDLib refuses or can't be reached. */
  async ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | undefined> {
    try {
      return await this.query(request);
    } catch (error) {
      if (!(error instanceof TdError || error instanceof TdLostError)) reportError(error);
      return undefined;
    }
  }

  /** How it stands with Telegram's servers, as last reported; undefined before the first report. */
  get connection(): ConnectionState["@type"] | undefined {
    return this.lastConnection;
  }

  /**
   * Resolves once Telegram can be reached and TDLib knows what happened while it couldn't. What TDLib is asked to change
   * before that, it gives to Telegram first, over what others changed meanwhile.
   */
  async whenUpToDate(): Promise<void> {
    for (;;) {
      const { connectionNews } = this;
      await this.whenConnected();
      // A dead connection counts as a living one for a while.
      await this.whenAnswered();
      // Right after a break TDLib asks for some of the news one by one.
      if (connectionNews === this.connectionNews) return;
    }
  }

  /** Resolves once Telegram has answered: this small question always goes there. */
  async whenAnswered(): Promise<void> {
    await this.query({ "@type": "getDefaultMessageAutoDeleteTime" }).catch((error) => {
      if (!(error instanceof TdError)) throw error;
    });
  }

  /** Nobody has said that Telegram can't be reached. */
  get hasLine(): boolean {
    return this.connection === undefined || hasLine(this.connection);
  }

  whenOnline(): Promise<void> {
    return this.whenSo(() => this.hasLine);
  }

  private whenConnected(): Promise<void> {
    return this.whenSo(() => this.connection === undefined || this.connection === "connectionStateReady");
  }

  private async whenSo(isSo: () => boolean): Promise<void> {
    if (isSo()) return;
    await new Promise<void>((resolve) => {
      const subscription = this.updates.listen(() => {
        if (!isSo()) return;
        subscription.dispose();
        resolve();
      });
    });
  }

  /** Runs one of TDLib's synchronous requests, which belong to no account. */
  execute<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | null> {
    return this.client.execute(request);
  }

  /** Everything that TDLib and the program tell of this account. */
  get updates(): BroadcastView<TdUpdate> {
    return this.heard;
  }

  /** Gives everybody who follows the account an update made by the program. Never from such a listener. */
  emitLocalUpdate(update: TdUpdate): void {
    this.client.tellLocally(update, this.clientId);
  }

  /** For `TdClient` alone: what the program hears in place of an update of TDLib's. */
  correct(update: TdUpdate): readonly TdUpdate[] {
    return this.skipped.mark(update).flatMap((one) => this.reads.correct(one));
  }

  /** For `TdClient` alone: hands on an update. */
  hear(update: TdUpdate): void {
    if (update["@type"] === "updateConnectionState") {
      this.lastConnection = update.state["@type"];
      this.connectionNews += 1;
    }
    this.heard.add(update);
  }

  dispose(): void {
    this.resources.dispose();
  }
}
