import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** How many Stars each message costs the user in a chat that needn't be open; 0 too when nobody can tell. */
export async function messagePrice(td: Pick<TdAccount, "ask">, chat_id: number): Promise<number> {
  const type = (await td.ask({ "@type": "getChat", chat_id }))?.type;
  if (type?.["@type"] === "chatTypeSupergroup") {
    const { supergroup_id } = type;
    const info = await td.ask({ "@type": "getSupergroupFullInfo", supergroup_id });
    return info?.outgoing_paid_message_star_count ?? 0;
  }
  if (type?.["@type"] !== "chatTypePrivate") return 0;
  const { user_id } = type;
  const answer = await td.ask({ "@type": "canSendMessageToUser", user_id, only_local: false });
  const isPaid = answer?.["@type"] === "canSendMessageToUserResultUserHasPaidMessages";
  return isPaid ? answer.outgoing_paid_message_star_count : 0;
}
