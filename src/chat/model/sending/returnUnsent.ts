import { reportError } from "../../../base/reportError.ts";
import type { Account } from "../../../models/Account.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { ChatOutbox, outboxMemory } from "./ChatOutbox.ts";
import { returnStrandedDrafts } from "./strandedDrafts.ts";

/** What an earlier run left goes where it belongs. The account must be signed in. */
export async function returnUnsent(account: Account): Promise<void> {
  const { td } = account;
  for (const { chatId } of outboxMemory.conversationsOf(td)) ChatOutbox.of(account, chatId).resume();
  await returnStrandedDrafts(td).catch((error) => {
    if (!(error instanceof TdLostError)) reportError(error);
  });
}
