import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import type { SendQueue } from "./SendQueue.ts";
import { strandText } from "./strandedDrafts.ts";

/** Lets a text wait in a chat that was closed: as its draft, behind what is there by now. */
export function returnToDraft(
  text: ComposedText,
  chatId: number,
  td: TdAccount,
  queue: SendQueue,
  /** Whose text it is: then it isn't even lost when Telegram's library is. */
  userId = 0,
): Promise<void> {
  // The page may end before its turn comes.
  if (userId) strandText(userId, chatId, text);
  return queue.run(async () => {
    try {
      const chat = await td.query({ "@type": "getChat", chat_id: chatId });
      // Opened again meanwhile, it would write its own draft over this one.
      if (queue.drafts) queue.drafts.keepAside(text);
      else await td.query(draftRequest(chatId, joined(draftOf(chat.draft_message), text)));
    } catch (error) {
      // Telegram's library is gone, with the answer that this text waits for.
      if (error instanceof TdLostError) return;
    }
    if (userId) strandText(userId, chatId, emptyText);
  });
}
