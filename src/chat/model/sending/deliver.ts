import { Deferred } from "../../../base/Deferred.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { ChatOutbox, type OutboxOwner } from "./ChatOutbox.ts";
import type { MessageContentInput } from "./contents.ts";
import { newEntry } from "./newEntry.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

type Refusal = Pick<TdError, "code" | "message">;

const taken: Refusal = { code: 404, message: "Message was deleted" };

export interface Delivery {
  /** Resolves when Telegram has all of them. When it refuses one, none of them stays in the chat. */
  readonly arrived: Promise<void>;
}

type Fate = Partial<Pick<OutboxEntry, "isSilent" | "replyTo" | "storyId" | "threadId" | "topicId">>;

/**
 * Sends what is written outside its conversation, where nobody would see that it was refused. Resolves when TDLib took
 * it, which says nothing of Telegram yet. Once the page is gone, the chat's outbox alone has it.
 */
export async function deliver(
  account: OutboxOwner,
  chatId: number,
  contents: readonly MessageContentInput[],
  stars: number,
  fate: Fate = {},
): Promise<Delivery> {
  const { td } = account;
  const parts: readonly OutboxPart[] = contents.map((content) => ({ content }));
  /** By the id that a message had at first. The news may come before the answer is worked off. */
  const fates = new Map<number, { readonly id: number; readonly refusal?: Refusal }>();
  const end = new Deferred<void>();
  const check = () => {
    if (parts.every(({ id }) => id !== undefined && fates.has(id))) end.resolve();
  };
  const learn = (oldId: number, id: number, refusal?: Refusal) => {
    fates.set(oldId, { id, refusal });
    check();
  };
  const news = td.updates.listen((update) => {
    switch (update["@type"]) {
      case "updateMessageSendSucceeded":
        if (update.message.chat_id === chatId) learn(update.old_message_id, update.message.id);
        break;
      case "updateMessageSendFailed":
        if (update.message.chat_id === chatId) learn(update.old_message_id, update.message.id, update.error);
        break;
      case "updateDeleteMessages":
        // The user thought better of it elsewhere.
        if (update.chat_id !== chatId || update.from_cache) break;
        for (const id of update.message_ids) if (!fates.has(id)) learn(id, id, taken);
    }
  });
  let refusal: { readonly error: unknown } | undefined;
  await ChatOutbox.of(account, chatId).add(newEntry(parts, { ...fate, stars }), undefined, (error) => {
    refusal = { error };
    return true;
  });
  if (refusal) {
    news.dispose();
    throw refusal.error;
  }
  check();
  const arrived = end.promise.then(async () => {
    news.dispose();
    const ends = parts.map(({ id }) => fates.get(id!)!);
    const refusal = ends.find((end) => end.refusal)?.refusal;
    if (!refusal) return;
    const message_ids = ends.map(({ id }) => id);
    await td.ask({ "@type": "deleteMessages", chat_id: chatId, message_ids, revoke: true });
    throw new TdError(refusal.code, refusal.message);
  });
  // Nobody may be waiting any more.
  arrived.catch(() => {});
  return { arrived };
}
