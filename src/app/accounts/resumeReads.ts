import { findChat } from "../../chat/model/outbox/earlierRun/findChat.ts";
import type { Account } from "../../models/Account.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";

/**
 * Telegram hears what an earlier run couldn't tell it of what was read. Once the user has left a chat for good, nobody
 * counts any more what is unread there.
 */
export function resumeReads(account: Pick<Account, "td" | "topics">): void {
  account.td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    // If the library dies before, the next run does it.
    if (update.authorization_state["@type"] === "authorizationStateReady") resume(account).catch(() => {});
  });
}

async function resume({ td, topics }: Pick<Account, "td" | "topics">): Promise<void> {
  const kept = td.reads.all;
  if (kept.length > 0) await td.whenUpToDate();
  for (const read of kept) {
    const { chatId, topicId, isSecret } = read;
    if (await isLost(td, chatId)) td.reads.forget(chatId, topicId);
    // What was read whatever the topic goes on with their list, and only that tells what is left after a break.
    else if (topicId === 0 || (topicId !== undefined && isSecret)) {
      const list = topics.of(chatId);
      if (!list.isCurrent && !list.hasFailed) await list.load();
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
