import { findChat } from "../../chat/model/outbox/earlierRun/findChat.ts";
import type { Account } from "../../models/Account.ts";
import { remember } from "../../platform/remember.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";

/** How far the user read without telling Telegram: in a chat, or in a topic of one. */
const keptRead = /^(?:silent|secret)Read\.(-?\d+)(?:\/|$)/;

/** Once the user has left a chat for good, nobody counts any more what is unread there. */
export function forgetLostReads({ td }: Pick<Account, "td">): void {
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    // If the library dies before, the next run does it.
    if (update.authorization_state["@type"] === "authorizationStateReady") sweep(td).catch(() => {});
  });
}

async function sweep(td: TdAccount): Promise<void> {
  const kept = td.preferences.keys().filter((key) => keptRead.test(key));
  if (kept.length === 0) return;
  await td.whenUpToDate();
  for (const key of kept)
    if (await isLost(td, Number(keptRead.exec(key)![1]))) remember(td.preferences, key, undefined);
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
