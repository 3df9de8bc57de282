import type { BroadcastView } from "../../base/Broadcast.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { TdClient } from "../TdClient.ts";
import { handle, type TdHandlers } from "../TdHandlers.ts";
import type { TdUpdate } from "../TdUpdate.ts";

type Account = Pick<TdAccount, "ask" | "updates">;

/** Telegram's server says within moments that it has a text. */
const patienceMs = 20_000;

/**
 * While nobody works with the program, TDLib doesn't notice that its connections are dead, as after a journey or a sleep,
 * or behind a proxy that has lost its own: it was seen waiting on them for many minutes. This makes it open new ones.
 */
export function followNetwork(
  networkChanges: BroadcastView<void>,
  client: { readonly openAccounts: readonly Account[] } & Pick<TdClient, "accountOpened">,
): void {
  networkChanges.listen(() => client.openAccounts.forEach(reconnect));
  client.openAccounts.forEach(followTexts);
  client.accountOpened.listen(followTexts);
}

function reconnect(account: Account): void {
  void account.ask({ "@type": "setNetworkType", type: { "@type": "networkTypeOther" } });
}

/** Files may take long; a text that doesn't arrive is on a dead connection. */
function followTexts(account: Account): void {
  const underWay = new Map<string, ReturnType<typeof setTimeout>>();
  const forget = (chatId: number, messageId: number) => {
    const key = `${chatId} ${messageId}`;
    clearTimeout(underWay.get(key));
    underWay.delete(key);
  };
  const giveUp = () => {
    for (const timer of underWay.values()) clearTimeout(timer);
    underWay.clear();
    reconnect(account);
  };
  const handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message: { id, chat_id, content, sending_state } }) => {
      if (sending_state?.["@type"] === "messageSendingStatePending" && content["@type"] === "messageText")
        underWay.set(`${chat_id} ${id}`, setTimeout(giveUp, patienceMs));
    },
    updateMessageSendAcknowledged: ({ chat_id, message_id }) => forget(chat_id, message_id),
    updateMessageSendSucceeded: ({ message, old_message_id }) => forget(message.chat_id, old_message_id),
    updateMessageSendFailed: ({ message, old_message_id }) => forget(message.chat_id, old_message_id),
    updateDeleteMessages: ({ chat_id, message_ids }) => {
      for (const id of message_ids) forget(chat_id, id);
    },
  };
  account.updates.listen((update) => handle(handlers, update));
}
