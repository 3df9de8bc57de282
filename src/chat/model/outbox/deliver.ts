import type { MessageContentInput } from "../sending/contents.ts";
import { Arrivals, type Delivery } from "./Arrivals.ts";
import { ChatOutbox, type OutboxOwner } from "./ChatOutbox.ts";
import { deleteMessages } from "./deleteMessages.ts";
import { newEntry } from "./newEntry.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

type Fate = Partial<Pick<OutboxEntry, "isSilent" | "replyTo" | "storyId" | "threadId" | "topicId">>;

/**
 * Sends what is written outside its conversation, where nobody would see that it was refused. Resolves when TDLib took
 * it, which says nothing of Telegram yet: when that refuses one, none of them stays in the chat. Once the page is gone, the chat's outbox alone has it.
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
  const arrivals = new Arrivals(td, chatId);
  let refusal: { readonly error: unknown } | undefined;
  await ChatOutbox.of(account, chatId).add(
    newEntry(td.clock, parts, { ...fate, stars }),
    undefined,
    (error) => {
      refusal = { error };
      return true;
    },
  );
  if (refusal) {
    arrivals.dispose();
    throw refusal.error;
  }
  return arrivals.of(parts, (ids) => deleteMessages(td, chatId, ids).catch(() => {}));
}
