import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import type { SendQueue } from "./SendQueue.ts";

/** A text was refused after its chat was closed: it waits there as a draft, behind what is there by now. */
export function returnToDraft(
  text: ComposedText,
  chatId: number,
  requests: ChatRequests,
  queue: SendQueue,
): void {
  void queue.run(async () => {
    const chat = await requests.ask({ "@type": "getChat", chat_id: chatId });
    const draft = draftOf(chat && TdJson.obj(chat, "draft_message"));
    await requests.ask(draftRequest(chatId, joined(draft, text)));
  });
}
