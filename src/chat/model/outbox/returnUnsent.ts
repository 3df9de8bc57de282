import type { Account } from "../../../models/Account.ts";
import { formsOfChat } from "../writing/FormContents.ts";
import { unfinishedPlaces } from "../writing/UnfinishedForm.ts";
import { Writing } from "../writing/Writing.ts";
import { ChatOutbox } from "./ChatOutbox.ts";
import { outboxMemory } from "./outboxMemory.ts";

/** What an earlier run left goes where it belongs. The account must be signed in. */
export function returnUnsent(account: Account): void {
  const { td } = account;
  for (const chatId of outboxMemory.chatsOf(td)) ChatOutbox.of(account, chatId).resume();
  for (const { chatId, topicId } of unfinishedPlaces(td, "message"))
    void Writing.of(account, chatId, topicId).load();
  // That a topic was deleted is only heard by who asks for it.
  for (const { chatId, topicId } of [...formsOfChat, "pictures" as const].flatMap((kind) =>
    unfinishedPlaces(td, kind),
  ))
    if (topicId !== undefined) void account.topics.of(chatId).whenKnown(topicId);
}
