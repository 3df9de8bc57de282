import { reportError } from "../../../base/reportError.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { returnStrandedDrafts } from "./strandedDrafts.ts";
import { editMemory, UnsentEdits } from "./UnsentEdits.ts";

/** As soon as the account is signed in, what an earlier run left goes where it belongs. */
export function returnUnsent(td: TdAccount): void {
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    if (update.authorization_state["@type"] !== "authorizationStateReady") return;
    for (const { chatId } of editMemory.placesOf(td)) UnsentEdits.of(td, chatId).resume();
    returnStrandedDrafts(td).catch((error) => {
      if (!(error instanceof TdLostError)) reportError(error);
    });
  });
}
