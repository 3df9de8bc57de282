import type { Message } from "../../../../protocol/generated/td.ts";
import { Deferred } from "../../../base/Deferred.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { TdRequest } from "../../../tdlib/TdObject.ts";

type Refusal = Pick<TdError, "code" | "message">;

const taken: Refusal = { code: 404, message: "Message was deleted" };

export interface Delivery {
  /** As TDLib has them, before Telegram does. */
  readonly messages: readonly Message[];
  /** Resolves when Telegram has all of them. When it refuses one, none of them stays in the chat. */
  readonly arrived: Promise<void>;
}

/**
 * Sends what is written outside its conversation, where nobody would see that it was refused. Resolves when TDLib took
 * it, which says nothing of Telegram yet.
 */
export async function deliver(
  td: TdAccount,
  request: TdRequest<"sendMessage"> | TdRequest<"sendMessageAlbum">,
): Promise<Delivery> {
  /** By the id that a message had at first. The news may come before the answer is worked off. */
  const fates = new Map<number, { readonly id: number; readonly refusal?: Refusal }>();
  const end = new Deferred<void>();
  let isComplete = () => false;
  const learn = (oldId: number, id: number, refusal?: Refusal) => {
    fates.set(oldId, { id, refusal });
    if (isComplete()) end.resolve();
  };
  const news = td.updates.listen((update) => {
    switch (update["@type"]) {
      case "updateMessageSendSucceeded":
        if (update.message.chat_id === request.chat_id) learn(update.old_message_id, update.message.id);
        break;
      case "updateMessageSendFailed":
        if (update.message.chat_id === request.chat_id)
          learn(update.old_message_id, update.message.id, update.error);
        break;
      case "updateDeleteMessages":
        // The user thought better of it elsewhere.
        if (update.chat_id !== request.chat_id || update.from_cache) break;
        for (const id of update.message_ids) if (!fates.has(id)) learn(id, id, taken);
    }
  });
  try {
    const answer = await (request["@type"] === "sendMessage" ? td.query(request) : td.query(request));
    const messages =
      answer["@type"] === "message" ? [answer] : answer.messages.filter((message) => message !== null);
    isComplete = () => messages.every(({ id }) => fates.has(id));
    if (isComplete()) end.resolve();
    const arrived = end.promise.then(async () => {
      news.dispose();
      const ends = messages.map(({ id }) => fates.get(id)!);
      const refusal = ends.find((end) => end.refusal)?.refusal;
      if (!refusal) return;
      const message_ids = ends.map(({ id }) => id);
      await td.ask({ "@type": "deleteMessages", chat_id: request.chat_id, message_ids, revoke: true });
      throw new TdError(refusal.code, refusal.message);
    });
    // Nobody may be waiting any more.
    arrived.catch(() => {});
    return { messages, arrived };
  } catch (error) {
    news.dispose();
    throw error;
  }
}
