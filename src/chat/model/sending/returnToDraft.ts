import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import type { SendQueue } from "./SendQueue.ts";

/** Lets a text wait in a chat that was closed: as its draft, behind what is there by now. */
export function returnToDraft(
  text: ComposedText,
  chatId: number,
  td: TdAccount,
  queue: SendQueue,
): Promise<void> {
  return queue.run(async () => {
    const chat = await td.ask({ "@type": "getChat", chat_id: chatId });
    const draft = draftOf(chat && TdJson.obj(chat, "draft_message"));
    // Opened again meanwhile, it would write its own draft over this one.
    if (queue.drafts) queue.drafts.keepAside(text);
    else await td.ask(draftRequest(chatId, joined(draft, text)));
  });
}
