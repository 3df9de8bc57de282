import { findChat } from "../../chat/model/outbox/earlierRun/findChat.ts";
import type { Account } from "../../models/Account.ts";
import { remember } from "../../platform/remember.ts";
import { isSecretChat } from "../../tdlib/isSecretChat.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";

/** How far the user read without telling Telegram: in a chat, or in a topic of one. */
const keptRead = /^(?:silent|secret)Read\.(-?\d+)(?:\/|$)/;
/** What the user is writing for a chat. */
const keptWords = /^unfinishedForm\.\w+\.(-?\d+)/;

/**
 * Once the user has left a chat for good, nobody counts any more what is unread there. To a secret chat that the other side
 * deleted nothing leads any more, so what was written there would lie on the disk unseen.
 */
export function forgetLostChats({ td }: Pick<Account, "td">): void {
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    // If the library dies before, the next run does it.
    if (update.authorization_state["@type"] === "authorizationStateReady") sweep(td).catch(() => {});
  });
}

async function sweep(td: TdAccount): Promise<void> {
  const keys = td.preferences.keys();
  const reads = keys.filter((key) => keptRead.test(key));
  const secretChats = keys.map((key) => Number(keptWords.exec(key)?.[1])).filter(isSecretChat);
  if (reads.length + secretChats.length === 0) return;
  await td.whenUpToDate();
  for (const key of reads)
    if (await isLost(td, Number(keptRead.exec(key)![1]))) remember(td.preferences, key, undefined);
  for (const chat_id of new Set(secretChats))
    if (await isLost(td, chat_id)) td.emitLocalUpdate({ "@type": "zelkSecretChatDeleted", chat_id });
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
