import type { TdAccount } from "./TdAccount.ts";
import { TdError } from "./TdError.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "./TdObject.ts";

/** What one search asks, and whether all of it was answered. That nothing was found is an answer. */
export class Questions {
  hasFailed = false;
  /** Why. */
  error: unknown;

  constructor(private readonly td: Pick<TdAccount, "query">) {}

  async ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | undefined> {
    try {
      return await this.td.query(request);
    } catch (error) {
      // Telegram says in the same way that nobody has a name and that nobody can have it.
      const isAnswer = error instanceof TdError && (error.code === 400 || error.code === 404);
      if (!isAnswer) {
        this.hasFailed = true;
        this.error = error;
      }
      return undefined;
    }
  }
}
