import { reportError } from "../../../base/reportError.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { returnStrandedDrafts } from "./strandedDrafts.ts";
import { editMemory, UnsentEdits } from "./UnsentEdits.ts";

/** What an earlier run left goes where it belongs. The account must be signed in. */
export async function returnUnsent(td: TdAccount): Promise<void> {
  for (const { chatId } of editMemory.placesOf(td)) UnsentEdits.of(td, chatId).resume();
  await returnStrandedDrafts(td).catch((error) => {
    if (!(error instanceof TdLostError)) reportError(error);
  });
}
