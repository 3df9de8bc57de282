import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import { DraftReturns } from "./DraftReturns.ts";
import { presentDraft } from "./presentDraft.ts";
import { strandText } from "./strandedDrafts.ts";

/** Lets a text wait in a chat or topic that was closed: as its draft, behind what is there by now. */
export async function returnToDraft(
  text: ComposedText,
  chatId: number,
  td: TdAccount,
  topicId?: number,
): Promise<void> {
  const returns = DraftReturns.of(td, chatId);
  // The page or the library may end before its turn comes.
  strandText(td, chatId, text, topicId);
  try {
    // Without a network nobody tells a topic's draft: what else is sent doesn't wait for it.
    if (topicId !== undefined) await presentDraft(td, chatId, topicId);
    await returns.run(async () => {
      const present = await presentDraft(td, chatId, topicId);
      const field = returns.fields.get(topicId);
      // Opened again meanwhile, it would write its own draft over this one.
      if (field) field.keepAside(text);
      else await td.query(draftRequest(chatId, joined(draftOf(present), text), topicId));
    });
  } catch {
    // The text stays for the next run.
    return;
  }
  strandText(td, chatId, emptyText, topicId);
}
