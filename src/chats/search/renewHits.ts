import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { Renew } from "../../records/followMessages.ts";
import { SearchHit } from "./SearchHit.ts";

/** What was found, with its messages as they are now, unless nobody wants to see them; the same list if nothing has changed there. */
export function renewHits(
  hits: readonly SearchHit[],
  renew: Renew,
  unwanted: Pick<UnwantedMessages, "has">,
): readonly SearchHit[] {
  const renewed = hits.flatMap((hit): readonly SearchHit[] => {
    if (hit.kind !== "message") return [hit];
    const [message] = renew([hit.message]);
    if (message === hit.message) return [hit];
    return message && !unwanted.has(message) ? [SearchHit.message(message)] : [];
  });
  const isSame = renewed.length === hits.length && renewed.every((hit, index) => hit === hits[index]);
  return isSame ? hits : renewed;
}
