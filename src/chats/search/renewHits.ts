import type { Renew } from "../../records/followMessages.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { type MessageHit, SearchHit } from "./SearchHit.ts";

/** What was found, with its messages as they are now, unless nobody wants to see them; the same list if nothing has changed there. */
export function renewHits<Hit extends SearchHit>(
  hits: readonly Hit[],
  renew: Renew,
  chats: Pick<ChatStore, "find" | "unwanted">,
): readonly (Hit | MessageHit)[] {
  const renewed = hits.flatMap((hit): readonly (Hit | MessageHit)[] => {
    if (hit.kind !== "message") return [hit];
    const [message] = renew([hit.message]);
    if (message === hit.message) return [hit];
    return message && !chats.unwanted.has(message)
      ? [SearchHit.message(message, hit.chatId, chats.find(hit.chatId))]
      : [];
  });
  const isSame = renewed.length === hits.length && renewed.every((hit, index) => hit === hits[index]);
  return isSame ? hits : renewed;
}
