import type { error } from "../../protocol/generated/td.ts";
import { passedTime } from "../base/passedTime.ts";
import { TdJson } from "./TdJson.ts";

/** TDLib refused a request. */
export class TdError extends Error {
  override readonly name = "TdError";
  private readonly heardAt = passedTime();

  constructor(
    readonly code: number,
    message: string,
    /** The client of the account that was asked. */
    readonly clientId?: number,
  ) {
    super(message);
  }

  static from(error: error & { readonly "@client_id"?: number }): TdError {
    return new TdError(
      TdJson.integer(error, "code") ?? 0,
      TdJson.str(error, "message") ?? "Unknown TDLib error",
      TdJson.integer(error, "@client_id"),
    );
  }

  /** What was asked for isn't there, as far as the user can see. Other failures say nothing of it. */
  static saysGone(failure: unknown): boolean {
    return failure instanceof TdError && (failure.code === 400 || failure.code === 404);
  }

  /** As `saysGone`, but not because the user was put out of the chat: they may be back. */
  static saysDeleted(failure: unknown): boolean {
    return failure instanceof TdError && failure.code === 404;
  }

  /** Nothing had to be done: somebody else did it, or another device of the user. */
  static saysDone(failure: unknown): boolean {
    return (
      failure instanceof TdError && /_NOT_MODIFIED$|^USER_(ALREADY|NOT)_PARTICIPANT$/.test(failure.message)
    );
  }

  /** The seconds that Telegram wants to be left alone; 0 when it doesn't say. */
  get retryAfter(): number {
    return Number(/retry after (\d+)/i.exec(this.message)?.[1] ?? 0);
  }

  /** How many of them are left by now. */
  get waitLeft(): number {
    const passed = (passedTime() - this.heardAt) / 1000;
    return Math.max(0, Math.ceil(this.retryAfter - passed));
  }

  /** The account closes or was logged out elsewhere: that is told, and nothing of it fails by itself. */
  get isOfClosing(): boolean {
    return this.code === 401 || this.message === "Request aborted";
  }

  /** Telegram has had enough of this user for now: to ask on only makes it longer. */
  get isLimit(): boolean {
    return this.retryAfter > 0 || /^(PEER_FLOOD|USER_RESTRICTED|FROZEN_\w+)$/.test(this.message);
  }

  /** The same request may well be answered a little later. */
  get isPassing(): boolean {
    return this.code === 429 || this.code >= 500;
  }

  override toString(): string {
    return `TDLib error ${this.code}: ${this.message}`;
  }
}
