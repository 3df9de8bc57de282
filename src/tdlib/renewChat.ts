import type { TdAccount } from "./TdAccount.ts";

/**
 * Has TDLib know a group or channel as it is now. Whoever was away isn't told of each change there, but messages always
 * come together with their chat.
 */
export async function renewChat(td: Pick<TdAccount, "ask">, chat_id: number): Promise<void> {
  await td.ask({ "@type": "searchChatMessages", chat_id, limit: 1 });
}
