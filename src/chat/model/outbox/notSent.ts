import { Broadcast } from "../../../base/Broadcast.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

export interface NotSent {
  readonly chatId: number;
  readonly topicId?: number;
  readonly error: unknown;
}

/** What an outbox couldn't send, and nobody was there to be told. */
export const notSent = perAccount((_: TdAccount) => new Broadcast<NotSent>());
