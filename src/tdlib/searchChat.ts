import type { message, searchChatMessages } from "../../protocol/generated/td.ts";
import type { TdAccount } from "./TdAccount.ts";

interface ChatQuestion extends Pick<searchChatMessages, "filter" | "topic_id"> {
  readonly chat_id: number;
  readonly query: string;
  readonly limit: number;
}

export interface FoundPage {
  readonly messages: readonly message[];
  /** Where the next page begins; empty after the last one. */
  readonly next: string;
}

/** What a chat has of this, the newest first. What is said in a secret one only this device can search. */
export async function searchChat(
  td: Pick<TdAccount, "query">,
  question: ChatQuestion,
  start = "",
): Promise<FoundPage> {
  const { chat_id, query, limit, filter } = question;
  // Without words they are found like all others.
  const chat = query.trim() === "" ? undefined : await td.query({ "@type": "getChat", chat_id });
  if (chat?.type["@type"] === "chatTypeSecret") {
    const request = {
      "@type": "searchSecretMessages",
      chat_id,
      query,
      offset: start,
      limit,
      filter,
    } as const;
    const { messages, next_offset } = await td.query(request);
    return { messages, next: next_offset };
  }
  const { messages, next_from_message_id } = await td.query({
    "@type": "searchChatMessages",
    ...question,
    from_message_id: Number(start),
    offset: 0,
  });
  return { messages, next: next_from_message_id ? String(next_from_message_id) : "" };
}
