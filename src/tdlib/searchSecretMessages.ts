import type { searchSecretMessages as Question } from "../../protocol/generated/td.ts";
import type { FoundPage } from "./searchChat.ts";
import type { TdAccount } from "./TdAccount.ts";

/** What this device knows of one secret chat, or of all when `chat_id` is 0. */
export async function searchSecretMessages(
  td: Pick<TdAccount, "query">,
  question: Pick<Question, "chat_id" | "filter" | "limit" | "query">,
  offset: string,
): Promise<FoundPage> {
  const { chat_id, query, limit, filter } = question;
  const request = { chat_id, query, offset, limit, filter };
  const found = await td.query({ "@type": "searchSecretMessages", ...request });
  return { messages: found.messages, next: found.next_offset };
}
