import type { messageProperties } from "../../protocol/generated/td.ts";
import type { TdAccount } from "./TdAccount.ts";

/** What may be done with a message right now. */
export type MessageRights = Pick<
  messageProperties,
  | "can_be_copied"
  | "can_be_deleted_for_all_users"
  | "can_be_deleted_only_for_self"
  | "can_be_edited"
  | "can_be_forwarded"
  | "can_be_pinned"
  | "can_be_replied"
  /** Also its text alone. */
  | "can_be_saved"
>;

/** The rights on each of the messages, in their order; undefined for those that TDLib doesn't know. */
export function messageRights(
  td: Pick<TdAccount, "ask">,
  chat_id: number,
  messageIds: readonly number[],
): Promise<readonly (MessageRights | undefined)[]> {
  return Promise.all(
    messageIds.map((message_id) => td.ask({ "@type": "getMessageProperties", chat_id, message_id })),
  );
}

export async function mayBeSaved(
  td: Pick<TdAccount, "ask">,
  chatId: number,
  messageId: number,
): Promise<boolean> {
  const [rights] = await messageRights(td, chatId, [messageId]);
  return rights?.can_be_saved ?? false;
}
