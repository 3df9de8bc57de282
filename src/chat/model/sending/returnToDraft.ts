import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import { presentDraft } from "./presentDraft.ts";
import type { SendQueue } from "./SendQueue.ts";
import { strandText } from "./strandedDrafts.ts";

/** Lets a text wait in a chat or topic that was closed: as its draft, behind what is there by now. */
export async function returnToDraft(
  text: ComposedText,
  chatId: number,
  td: TdAccount,
  queue: SendQueue,
  /** Whose text it is: then it isn't even lost when Telegram's library is. */
  userId = 0,
  topicId?: number,
): Promise<void> {
  // The page may end before its turn comes.
  if (userId) strandText(userId, chatId, text, topicId);
  try {
    // Without a network nobody tells a topic's draft: what else is sent doesn't wait for it.
    if (topicId !== undefined) await presentDraft(td, chatId, topicId);
    await queue.run(async () => {
      const present = await presentDraft(td, chatId, topicId);
      const field = queue.fields.get(topicId);
      // Opened again meanwhile, it would write its own draft over this one.
      if (field) field.keepAside(text);
      else await td.query(draftRequest(chatId, joined(draftOf(present), text), topicId));
    });
  } catch (error) {
    // Telegram's library is gone, with the answer that this text waits for.
    if (error instanceof TdLostError) return;
  }
  if (userId) strandText(userId, chatId, emptyText, topicId);
}
