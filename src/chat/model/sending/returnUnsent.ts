import { reportError } from "../../../base/reportError.ts";
import type { People } from "../../../people/People.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { returnStrandedDrafts } from "./strandedDrafts.ts";
import { editMemory, UnsentEdits } from "./UnsentEdits.ts";

/** As soon as the account is signed in, what an earlier run left goes where it belongs. */
export function returnUnsent(td: TdAccount, people: People): void {
  const start = async () => {
    const { id: userId } = await td.query({ "@type": "getMe" });
    for (const { chatId } of editMemory.placesOf(userId)) UnsentEdits.of(td, chatId).recall(userId).resume();
    await returnStrandedDrafts(td, userId);
  };
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    const state = update.authorization_state["@type"];
    // Requests that end with the account may still have kept something after the first of them.
    if (state === "authorizationStateLoggingOut" || state === "authorizationStateClosed")
      ChatMemory.forget(people.myId);
    if (state !== "authorizationStateReady" || ChatMemory.isEmpty) return;
    start().catch((error) => {
      if (!(error instanceof TdLostError)) reportError(error);
    });
  });
}
