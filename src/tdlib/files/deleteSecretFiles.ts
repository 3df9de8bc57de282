import { isSecretChat } from "../isSecretChat.ts";
import type { TdAccount } from "../TdAccount.ts";

/**
 * With a single message the library deletes its files, but not with a secret chat that is deleted or ends for both: its
 * pictures would stay on the disk for good.
 */
export function deleteSecretFiles(account: Pick<TdAccount, "ask" | "updates">): void {
  account.updates.listen((update) => {
    if (update["@type"] !== "updateChatLastMessage" || update.last_message) return;
    if (isSecretChat(update.chat_id)) void clear(account, update.chat_id);
  });
}

async function clear(account: Pick<TdAccount, "ask">, chat_id: number): Promise<void> {
  // The last message may only have given way to the one before it.
  const page = { from_message_id: 0, offset: 0, limit: 1, only_local: true };
  const left = await account.ask({ "@type": "getChatHistory", chat_id, ...page });
  if (left?.messages.length !== 0) return;
  const all = { size: 0, ttl: 0, count: 0, immunity_delay: 0 };
  await account.ask({
    "@type": "optimizeStorage",
    ...all,
    file_types: [{ "@type": "fileTypeSecret" }],
    chat_ids: [chat_id],
  });
}
