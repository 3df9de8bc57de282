import { findChat } from "../../chat/model/outbox/earlierRun/findChat.ts";
import type { Account } from "../../models/Account.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";

type ReadAccount = Pick<Account, "chats" | "td" | "topics">;

/**
 * Telegram hears what an earlier run couldn't tell it of what was read. Once the user has left a chat for good, nobody
 * counts any more what is unread there.
 */
export function resumeReads(account: ReadAccount): void {
  account.td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    // If the library dies before, the next run does it.
    if (update.authorization_state["@type"] === "authorizationStateReady") resume(account).catch(() => {});
  });
}

async function resume({ td, chats, topics }: ReadAccount): Promise<void> {
  const kept = td.reads.all;
  if (kept.length > 0) await td.whenUpToDate();
  for (const read of kept) {
    const { chatId, topicId, isSecret } = read;
    if (await isLost(td, chatId)) td.reads.forget(chatId, topicId);
    // What was read whatever the topic goes on with their list, which also tells what is left of a forum after a break.
    else if (topicId === 0 || (topicId === undefined && chats.find(chatId)?.viewAsTopics)) {
      const list = topics.of(chatId);
      await list.load();
      // It may be no forum any more.
      if (list.hasFailed && TdError.saysGone(list.error)) td.reads.forget(chatId, topicId);
    } else if (!isSecret) await td.reads.tell(read);
  }
}

async function isLost(td: TdAccount, chat_id: number): Promise<boolean> {
  await findChat(td, chat_id);
  try {
    const { chat_lists } = await td.query({ "@type": "getChat", chat_id });
    return chat_lists.length === 0;
  } catch (error) {
    if (TdError.saysGone(error)) return true;
    throw error;
  }
}
