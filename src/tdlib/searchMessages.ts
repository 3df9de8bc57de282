import type { searchMessages as Question } from "../../protocol/generated/td.ts";
import type { FoundPage } from "./searchChat.ts";
import type { TdAccount } from "./TdAccount.ts";

/** What all chats have of this, the newest first; secret ones only this device can search. */
export async function searchMessages(
  td: Pick<TdAccount, "query">,
  question: Pick<Question, "chat_list" | "chat_type_filter" | "filter"> & {
    readonly query: string;
    readonly limit: number;
  },
  offset: string,
): Promise<FoundPage> {
  const period = { min_date: 0, max_date: 0 };
  const found = await td.query({ "@type": "searchMessages", ...question, ...period, offset });
  return { messages: found.messages, next: found.next_offset };
}
