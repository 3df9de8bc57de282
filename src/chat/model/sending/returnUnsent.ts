import { reportError } from "../../../base/reportError.ts";
import type { Account } from "../../../models/Account.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { MediaSendResult } from "../records/MediaSendResult.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { ChatOutbox, outboxMemory } from "./ChatOutbox.ts";
import type { MessageContentInput } from "./contents.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";
import { returnStrandedDrafts } from "./strandedDrafts.ts";

/** As earlier versions kept what was refused. */
interface RefusedMessage extends Pick<OutboxEntry, "reason" | "sendDate" | "stars" | "topicId"> {
  readonly contents: readonly MessageContentInput[];
  readonly unprepared?: MediaSendResult;
}

const refusedMemory = new ChatMemory<readonly RefusedMessage[]>("refusedMessages");

/** What an earlier run left goes where it belongs. The account must be signed in. */
export async function returnUnsent(account: Account): Promise<void> {
  const { td } = account;
  takeOldRefusals(account);
  for (const { chatId } of outboxMemory.conversationsOf(td)) ChatOutbox.of(account, chatId).resume();
  await returnStrandedDrafts(td).catch((error) => {
    if (!(error instanceof TdLostError)) reportError(error);
  });
}

function takeOldRefusals(account: Account): void {
  const { td } = account;
  for (const { chatId, topicId } of refusedMemory.conversationsOf(td)) {
    for (const { contents, unprepared, ...fate } of refusedMemory.get(td, chatId, topicId) ?? [])
      ChatOutbox.of(account, chatId).keep({
        topicId,
        ...fate,
        parts: contents.map((content, index) => ({ content, item: unprepared?.items[index] })),
        quality: unprepared?.quality,
        sendAsFile: unprepared?.sendAsFile,
        date: Math.floor(Date.now() / 1000),
        state: "refused",
      });
    refusedMemory.set(td, chatId, undefined, topicId);
  }
}
