import type { Message } from "../../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";

/** The messages that were forwarded, by which their copies are known. */
export async function sourcesOf(
  td: TdAccount,
  entries: readonly OutboxEntry[],
): Promise<ReadonlyMap<OutboxPart, Message>> {
  const sources = new Map<OutboxPart, Message>();
  for (const part of entries.flatMap(({ parts }) => parts)) {
    if (part.content["@type"] !== "inputMessageForwarded") continue;
    const { from_chat_id: chat_id, message_id } = part.content;
    const message = await td.ask({ "@type": "getMessage", chat_id, message_id });
    if (message) sources.set(part, message);
  }
  return sources;
}
