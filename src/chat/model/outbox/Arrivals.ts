import { Deferred } from "../../../base/Deferred.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import { isOriginalDeleted } from "./isOriginalDeleted.ts";
import type { OutboxPart } from "./OutboxEntry.ts";

export interface Delivery {
  /** How many messages are on their way. */
  readonly count: number;
  /**
   * Resolves when Telegram has answered, with how many there are: forwarded ones may have been deleted meanwhile. Fails
   * when none is left, or when one was refused and all were taken back for that.
   */
  readonly arrived: Promise<number>;
}

interface Fate {
  /** The message's id by now. */
  readonly id: number;
  readonly refusal?: Pick<TdError, "code" | "message">;
}

/** Learns what Telegram does with messages for a chat that may not be open. It begins before they are sent. */
export class Arrivals {
  /** By the id that a message had at first. The news may come before TDLib's answer is worked off. */
  private readonly fates = new Map<number, Fate>();
  private readonly news: Disposable;
  private check = () => {};

  constructor(
    td: Pick<TdAccount, "updates">,
    private readonly chatId: number,
  ) {
    this.news = td.updates.listen((update) => this.follow(update));
  }

  dispose(): void {
    this.news.dispose();
  }

  /**
   * TDLib must have taken them. When Telegram refuses one, `undo` gets the ids that all of them have by then; without it,
   * what was refused stays in the chat.
   */
  of(parts: readonly OutboxPart[], undo?: (messageIds: readonly number[]) => Promise<unknown>): Delivery {
    const end = new Deferred<void>();
    this.check = () => {
      if (parts.every(({ id }) => id !== undefined && this.fates.has(id))) end.resolve();
    };
    this.check();
    const arrived = end.promise.then(async () => {
      this.dispose();
      const fates = parts.map((part) => ({ part, ...this.fates.get(part.id!)! }));
      const there = fates.filter(({ part, refusal }) => !refusal || !isOriginalDeleted(part, refusal));
      if (there.length === 0) throw new TdError(400, "Message not found");
      const refusal = there.find((fate) => fate.refusal)?.refusal;
      if (!refusal || !undo) return there.length;
      await undo(fates.map(({ id }) => id));
      throw new TdError(refusal.code, refusal.message);
    });
    // Nobody may be waiting any more.
    arrived.catch(() => {});
    return { count: parts.length, arrived };
  }

  private follow(update: TdUpdate): void {
    switch (update["@type"]) {
      case "updateMessageSendSucceeded":
        if (update.message.chat_id === this.chatId)
          this.learn(update.old_message_id, { id: update.message.id });
        break;
      case "updateMessageSendFailed":
        if (update.message.chat_id === this.chatId)
          this.learn(update.old_message_id, { id: update.message.id, refusal: update.error });
        break;
      case "updateDeleteMessages":
        // The user thought better of it elsewhere.
        if (update.chat_id !== this.chatId || update.from_cache) break;
        for (const id of update.message_ids)
          if (!this.fates.has(id))
            this.learn(id, { id, refusal: { code: 404, message: "Message was deleted" } });
    }
  }

  private learn(oldId: number, fate: Fate): void {
    this.fates.set(oldId, fate);
    this.check();
  }
}
